/** The form that founds a circle. */
import { computed, reactive, ref, watch } from 'vue'
import { circleCreate } from '@/api/circle'
import { useAct } from '@/composables/action'
import { keptInput } from '@/composables/keptInput'
import { useLoad } from '@/composables/load'
import { useRestoredState } from '@/composables/view'
import type { Id } from '@/model/answer'
import { membershipTerm, type MembershipTerm } from '@/model/circleSettings'
import { ShowToast } from '@/platform/dialogs'
import { onBackPress } from '@/platform/pages'
import { readThemes } from './discovery'

function feeError(fee: string): string {
  if (!(Number(fee) >= 99 && Number(fee) <= 9999)) return '请输入99到9999'
  return /^\d+$/.test(fee) ? '' : '请输入整数'
}

export function useFounding() {
  const act = useAct()
  const form = reactive({ title: '', avatar: '', theme_id_array: [] as Id[], is_pay: 0 as 0 | 1 })
  const fee = reactive({ pay_number: '', pay_type: membershipTerm.commonEnd as MembershipTerm })
  const agreed = ref(false)
  const created = ref<Id>()
  useRestoredState('created', created)
  const step = ref(1)
  onBackPress((from) => {
    if (from === 'call' || created.value || step.value === 1) return false
    step.value = 1
    return true
  })
  const firstTheme = () => (themes.value ?? []).slice(0, 1).map(({ id }) => id)
  const kept = keptInput('founding', () => (created.value ? undefined : { form, fee, step: step.value }))
  Object.assign(form, kept?.form)
  Object.assign(fee, kept?.fee)
  step.value = kept?.step ?? 1

  const { data: themes } = useLoad(readThemes)
  if (!kept?.form.theme_id_array.length) watch(themes, () => (form.theme_id_array = firstTheme()))

  const tried = ref(false)
  const errors = computed(() => ({
    fee: tried.value && form.is_pay ? feeError(fee.pay_number) : '',
    consent: tried.value && !agreed.value ? '请阅读并同意圈子运营公约' : '',
  }))
  const complete = computed(() =>
    Boolean(form.title && form.avatar && agreed.value && (!form.is_pay || Number(fee.pay_number))),
  )

  async function create() {
    tried.value = true
    if (errors.value.fee || errors.value.consent) return
    if (!complete.value) return ShowToast('请填写完整信息并同意圈子运营公约')
    const circle = { ...form, ...(form.is_pay ? fee : {}), label_id: '', checked: '1' as const }
    await act(async () => (created.value = (await circleCreate(circle)).data.id), { busy: '创建中' })
  }

  return { step, form, fee, agreed, themes, errors, complete, created, create }
}
