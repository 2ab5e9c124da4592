import { vibrateLong } from '@/platform/device'
import { back, currentPage, usePage } from '@/platform/pages'
import { notify } from '@/platform/push'
import { ShowToast } from '@/utils/common'

/** Confirms a report, and leads back once that has been read; a reader who has left by then stays where they are. */
export function useThanks() {
  const page = usePage()
  return () => {
    ShowToast('举报已提交')
    setTimeout(() => {
      if (currentPage() === page) void back()
      notify({ title: 'Quorvi', content: '您的举报已收到，我们将尽快核实', payload: {} })
      vibrateLong()
    }, 2000)
  }
}
