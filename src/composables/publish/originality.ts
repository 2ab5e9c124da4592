import { checkVerified } from '@/composables/account/account'
import { currentPage, staying } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'

/** Whether the content kind may be published. "原创" needs a verified name: who has none is led to the verification. */
export async function checkContentKind(is_original: number): Promise<boolean> {
  const [page, stays] = [currentPage()!, staying()]
  if (!is_original) ShowToast('请选择特性')
  else if (is_original !== 1 || (await checkVerified().finally(page.showBusy()))) return true
  else {
    ShowToast('需要完成实名认证才可发布原创内容')
    // Who has chosen another kind by then is publishing already.
    setTimeout(() => stays() && !page.busy.length && void page.push('/pages/mi/authentication/list'), 1000)
  }
  return false
}
