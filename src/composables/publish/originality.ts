import { checkVerified } from '@/composables/account/account'
import { contentKind } from '@/model/publish'
import { currentPage, stayChecker } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'

/** Returns whether the writer may publish this kind of content. If not, a message says why. */
export async function checkContentKind(is_original: number): Promise<boolean> {
  const [page, stays] = [currentPage()!, stayChecker()]
  if (!is_original) ShowToast('请选择特性')
  else if (is_original !== contentKind.original || (await checkVerified().finally(page.showBusy()))) return true
  else {
    ShowToast('需要完成实名认证才可发布原创内容')
    // After a second, the writer may have left this page, or may already be publishing as another kind of content
    // (`page.busy`). In both cases the page for the real-name check doesn't open.
    setTimeout(() => stays() && !page.busy.length && void page.push('/pages/mi/authentication/list'), 1000)
  }
  return false
}
