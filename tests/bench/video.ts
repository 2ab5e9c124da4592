/*
 * Swipes 100 times through the video feed and reports the playback delay, long tasks, video
 * elements and heap growth. The first ten swipes come before the early heap reading, so the growth
 * is measured from a feed already in use.
 */
import { stateOf, swipe, videoCalled } from '../videoFeed'
import { heap, longTasks, middle, ms, tasksText, type Bench } from './tools'

export default async function ({ page, cdp, report }: Bench) {
  await page.goto(`/#/pages/video/listLook/index/index?id=${(await videoCalled(page, '三分钟走完')).uuid}`)
  await stateOf(page)
  const delays = await page.evaluateHandle(() => {
    const found: number[] = []
    let lifted = 0
    document.addEventListener('touchend', () => (lifted = performance.now()), true)
    // The event `playing` doesn't bubble, so only a capturing listener hears it on the document.
    // While `lifted` is 0, no touch has ended and a start isn't counted.
    document.addEventListener('playing', () => lifted && found.push(performance.now() - lifted), true)
    return found
  })
  /** Ten swipes forward, ten back and so on, since there are fewer videos than swipes. */
  let done = 0
  const swipes = async (count: number) => {
    for (let n = 0; n < count; n++) await swipe(page, done++ % 20 < 10 ? 1 : -1)
  }

  await swipes(10)
  const early = await heap(cdp)
  const tasks = await longTasks(page, () => swipes(90))
  report('end of a swipe to the next video playing', ms(middle(await delays.jsonValue())), '150 ms')
  report('tasks over 50 ms in 90 swipes', tasksText(tasks), '0')
  report('video elements after 100 swipes', String(await page.locator('video').count()), '3')
  // A heap of 44 MB after 40 MB gives 10 %.
  report('heap after 100 swipes against 10', `${Math.round(((await heap(cdp)) / early - 1) * 100)} %`, '10 %')
}
