import { currentPage, staying } from '@/platform/pages'
import { useStore } from '@/store'
import { ShowToast } from '@/platform/dialogs'

/** Whether the content kind may be published. "原创" needs a verified name: who has none is led to the verification. */
export function checkContentKind(is_original: number): boolean {
  if (!is_original) ShowToast('请选择特性')
  else if (is_original === 1 && !useStore().user.userinfo?.card_name) {
    ShowToast('需要完成实名认证才可发布原创内容')
    const [page, stays] = [currentPage()!, staying()]
    // Who has chosen another kind by then is publishing already.
    setTimeout(() => stays() && !page.busy.length && void page.push('/pages/mi/authentication/list'), 1000)
  } else return true
  return false
}
