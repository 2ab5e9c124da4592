import { ref } from 'vue'
import { useAct } from '@/composables/action'
import { vibrateLong } from '@/platform/device'
import { usePage } from '@/platform/pages'
import { notify } from '@/platform/push'

/** Sends a report once, thanks the user and goes back. */
export function useReportSending() {
  const act = useAct()
  const { back } = usePage()
  /** True while the report is being sent, and after a success. */
  const closed = ref(false)
  const sent = ref(false)

  async function send(request: () => Promise<unknown>) {
    if (closed.value) return
    closed.value = true
    sent.value = Boolean(await act(request, { done: '举报已提交', failed: '提交失败，请重试' }))
    closed.value = sent.value
    if (!sent.value) return
    setTimeout(() => {
      void back()
      notify({ title: 'Quorvi', content: '您的举报已收到，我们将尽快核实', payload: {} })
      vibrateLong()
    }, 2000)
  }
  return { closed, sent, send }
}
