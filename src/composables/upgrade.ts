import { isOutdated } from '@/platform/late'
import { currentPage } from '@/platform/pages'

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
