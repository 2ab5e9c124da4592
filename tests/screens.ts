/** Takes pictures of the current page, screen by screen. */
import type { Page } from '@playwright/test'

/** Runs in the browser: whether everything in view has loaded, and no chart, sheet or scrolling is still moving. */
async function isDrawn(): Promise<boolean> {
  const inView = <Kind extends Element>(selector: string) =>
    [...document.querySelectorAll<Kind>(selector)].filter((element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect()
      const within = right > 1 && left < innerWidth - 1 && bottom > 0 && top < innerHeight
      return within && element.checkVisibility({ visibilityProperty: true }) && !element.closest('[inert]')
    })
  const charts = () => String(inView('.chart').map((chart) => chart.innerHTML))

  const before = charts()
  let scrolled = false
  const notice = () => (scrolled = true)
  addEventListener('scroll', notice, true)
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame)
  removeEventListener('scroll', notice, true)
  if (scrolled || document.querySelector('.van-popup[class*="-enter-active"]')) return false

  const pictures = inView<HTMLImageElement>('img')
  if (
    inView('[aria-busy="true"], [data-state="loading"], .platform-spinner').length ||
    pictures.some(({ complete }) => !complete)
  )
    return false
  await Promise.allSettled(pictures.map((picture) => picture.decode()))
  return charts() === before
}

/** Runs in the browser: scrolls by a screen, or to the end. False if there is little left to scroll. */
function scrollOn(toEnd: boolean): boolean {
  const [OVERLAP, MARGIN] = [96, 24]
  for (let box = document.elementFromPoint(innerWidth / 2, innerHeight * 0.7); box; box = box.parentElement) {
    const { overflowY, position, flexDirection } = getComputedStyle(box)
    const left = box.scrollHeight - box.clientHeight - Math.abs(box.scrollTop)
    if (/auto|scroll/.test(overflowY) && left > MARGIN) {
      // A chat starts at the bottom and continues upwards.
      const way = flexDirection === 'column-reverse' ? -1 : 1
      box.scrollBy({ top: way * (toEnd ? left : box.clientHeight - OVERLAP), behavior: 'instant' })
      return true
    }
    // The page below a sheet doesn't scroll.
    if (position === 'fixed') break
  }
  return false
}

async function photograph(page: Page): Promise<Buffer> {
  const deadline = Date.now() + 10_000
  while (!(await page.evaluate(isDrawn).catch(() => false))) {
    if (Date.now() < deadline) continue
    console.warn(`${page.url()}: is never fully drawn`)
    break
  }
  return page.screenshot({ animations: 'disabled' })
}

/** Pictures of the first screen and of up to `further` more, the last of which shows the end of the page. */
export async function screensOf(page: Page, further: number): Promise<Buffer[]> {
  const pictures = [await photograph(page)]
  for (let screen = 1; screen <= further && (await page.evaluate(scrollOn, screen === further)); screen++)
    pictures.push(await photograph(page))
  return pictures
}
