import { ref } from 'vue'
import { useAct } from '@/composables/action'
import { vibrateLong } from '@/platform/device'
import { usePage } from '@/platform/pages'
import { notify } from '@/platform/push'

/** Sends a report once, thanks the user and goes back. */
export function useReportSending() {
  const act = useAct()
  const { back } = usePage()
  const sending = ref(false)
  const sent = ref(false)

  async function send(request: () => Promise<unknown>) {
    if (sending.value || sent.value) return
    sending.value = true
    sent.value = Boolean(await act(request, { done: '举报已提交', failed: '提交失败，请重试' }))
    sending.value = false
    if (!sent.value) return
    setTimeout(() => {
      void back()
      notify({ title: 'Quorvi', content: '您的举报已收到，我们将尽快核实', payload: {} })
      vibrateLong()
    }, 2000)
  }
  return { sending, sent, send }
}
