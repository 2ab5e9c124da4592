/** Whether the server has a newer build than the one that runs. */
import { presetAnswer } from './present'

const entry = (html: string) => /<script type="module"[^>]* src="([^"]+)"/.exec(html)?.[1]

export async function isOutdated(): Promise<boolean> {
  const preset = presetAnswer('upgrade')
  if (typeof preset === 'boolean') return preset
  const served = entry(await (await fetch(location.pathname, { cache: 'no-store' })).text())
  return served !== undefined && !document.querySelector(`script[src="${CSS.escape(served)}"]`)
}
