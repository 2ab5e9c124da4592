import { checkVerified } from '@/composables/account/account'
import { contentKind } from '@/model/publish'
import { currentPage, stayChecker } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'

/** Returns whether the chosen content kind may be published. If not, a message says why. The kind "原创" needs a verified
 *  name. Without one, the page for verifying it opens. */
export async function checkContentKind(is_original: number): Promise<boolean> {
  const [page, stays] = [currentPage()!, stayChecker()]
  if (!is_original) ShowToast('请选择特性')
  else if (is_original !== contentKind.original || (await checkVerified().finally(page.showBusy()))) return true
  else {
    ShowToast('需要完成实名认证才可发布原创内容')
    // In this second the writer may have left the page, or have chosen another kind and begun to publish.
    setTimeout(() => stays() && !page.busy.length && void page.push('/pages/mi/authentication/list'), 1000)
  }
  return false
}
