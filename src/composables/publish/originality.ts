import { checkVerified } from '@/composables/account/account'
import { contentKind } from '@/model/publish'
import { currentPage, stayChecker } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'

/** Returns whether the chosen content kind may be published. If not, a message says why. The kind "原创" is only for
 *  writers with a verified name. For others, the page for verifying their name opens. */
export async function checkContentKind(is_original: number): Promise<boolean> {
  const [page, stays] = [currentPage()!, stayChecker()]
  if (!is_original) ShowToast('请选择特性')
  else if (is_original !== contentKind.original || (await checkVerified().finally(page.showBusy()))) return true
  else {
    ShowToast('需要完成实名认证才可发布原创内容')
    // The page for the real-name check doesn't open if the writer has gone elsewhere meanwhile, or has chosen another
    // kind and begun to publish.
    setTimeout(() => stays() && !page.busy.length && void page.push('/pages/mi/authentication/list'), 1000)
  }
  return false
}
