import { ref } from 'vue'
import { pending } from '@/composables/pending'
import { vibrateLong } from '@/platform/device'
import { back, currentPage, usePage } from '@/platform/pages'
import { notify } from '@/platform/push'
import { ShowToast } from '@/utils/common'

/** Sends a report once, thanks for it and leads back; a reader who has left by then stays where they are. */
export function useSending() {
  const page = usePage()
  /** From the first tap on, unless it fails. */
  const sending = ref(false)
  const sent = ref(false)

  async function send(request: () => Promise<unknown>) {
    sending.value = true
    try {
      await pending('report', request)
    } catch {
      sending.value = false
      return ShowToast('提交失败，请重试')
    }
    sent.value = true
    ShowToast('举报已提交')
    setTimeout(() => {
      if (currentPage() === page) void back()
      notify({ title: 'Quorvi', content: '您的举报已收到，我们将尽快核实', payload: {} })
      vibrateLong()
    }, 2000)
  }
  return { sending, sent, send }
}
