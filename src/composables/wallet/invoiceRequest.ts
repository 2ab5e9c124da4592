import { computed, reactive, watch } from 'vue'
import { mechanisminfo } from '@/api/user'
import { useKeptInput } from '@/composables/keptInput'
import { useLoad } from '@/composables/load'
import {
  billingSecrets,
  emptyBilling,
  invoiceKind,
  isPersonTitle,
  agencyBilling,
  invoiceBuyer,
  type InvoiceForm,
  type InvoiceTitle,
} from '@/model/money'
import { ShowToast } from '@/platform/dialogs'
import { actingAgency } from '@/composables/account/self'

/** The form for an invoice. When the user chooses another kind of invoice or buyer, the billing data start anew, and
 *  `cleared` is called. */
export function useInvoiceRequest(cleared: () => void) {
  const mechanism = actingAgency()?.mechanism_uuid
  const agency = useLoad(() => mechanism && mechanisminfo({ mechanism }).then(({ data }) => data))
  const formData = reactive<Omit<InvoiceForm, 'order_ids'>>({
    FPLX: invoiceKind.ordinary,
    FPTTLX: invoiceBuyer.person,
    ...emptyBilling(),
  })
  useKeptInput('invoice', formData, { secret: billingSecrets })
  const special = computed(() => formData.FPLX === invoiceKind.special)
  const person = computed(() => formData.FPTTLX === invoiceBuyer.person)

  /** For a special invoice: fills in the agency as the buyer, and its operator as the recipient of the invoice. The
   *  agency's record may load late, so what the user has already typed about the recipient stays. */
  function fillFromAgency() {
    const record = agency.data.value
    if (!special.value || !record) return
    Object.assign(formData, agencyBilling(record))
    formData.SPRYX ||= record.LXYX ?? ''
    formData.SPRXM ||= record.operator_name ?? ''
    formData.SPRSJ ||= record.operator_phone ?? ''
  }
  watch(agency.data, fillFromAgency)

  watch([special, person], ([isSpecial], [wasSpecial]) => {
    if (isSpecial !== wasSpecial) formData.FPTTLX = invoiceBuyer.company
    if (isSpecial && agency.state.value === 'failed') void agency.reload()
    Object.assign(formData, emptyBilling())
    fillFromAgency()
    cleared()
  })

  function takeTitle(title: InvoiceTitle) {
    if (isPersonTitle(title) !== person.value) return ShowToast('发票抬头类型不一致')
    for (const name of ['FPTTMC', 'TYSHXYDM', 'SPRSJ', 'SPRYX', 'ZCDZ', 'ZCDH', 'KHYH', 'YHZH', 'ZJDZ'] as const)
      formData[name] = title[name] ?? ''
  }

  return { formData, inAgency: !!mechanism, special, person, takeTitle }
}
