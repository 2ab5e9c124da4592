/** Whether the server has a newer build than the one that runs. */
import { push } from './pages'
import { presetAnswer } from './present'

const entry = (html: string) => /<script type="module"[^>]* src="([^"]+)"/.exec(html)?.[1]

export async function isOutdated(): Promise<boolean> {
  const preset = presetAnswer('upgrade')
  if (typeof preset === 'boolean') return preset
  const served = entry(await (await fetch(location.pathname, { cache: 'no-store' })).text())
  return served !== undefined && !document.querySelector(`script[src="${CSS.escape(served)}"]`)
}

/** A code above 0 says that a newer build was found; its page then shows itself. */
export async function checkUpgrade(): Promise<{ code: number; message?: string }> {
  try {
    if (!(await isOutdated())) return { code: 0, message: '已是最新版本' }
  } catch {
    return { code: -1, message: '检查更新失败' }
  }
  await push('/pages/upgrade/popup')
  return { code: 1 }
}
