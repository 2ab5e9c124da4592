import { isOutdated } from '@/platform/late'
import { currentPage } from '@/platform/pages'

/** Checks for a newer build, and opens the upgrade page if there is one. `code` is 1 for a newer build, 0 for none, and
 *  -1 if the check failed. */
export async function checkUpgrade(): Promise<{ code: number; message?: string }> {
  const page = currentPage()!
  try {
    if (!(await isOutdated())) return { code: 0, message: '已是最新版本' }
  } catch {
    return { code: -1, message: '检查更新失败' }
  }
  await page.push('/pages/upgrade/popup')
  return { code: 1 }
}
