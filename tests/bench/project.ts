/*
 * Measures a building project for an admin: the tap from the list to its figures, scrolling its
 * page, and typing in its filled edit form. The loop leaves the last project open for the
 * scrolling. The form belongs to a fixed sample project, whose id is looked up by its name.
 */
import { estates } from '../../server/data/projects'
import { logIn, open } from '../app'
import { longTasks, middle, ms, scrollThrough, tapTo, tasksText, type Bench } from './tools'

const PROJECT = '[data-route="pages/houseDetail/index"]'

export default async function ({ page, report }: Bench) {
  await logIn(page, 'admin')
  await page.goto('/#/pages/home/eightPage/newHouse?city=350200&cityName=厦门市')
  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    if (round) await page.locator(PROJECT).getByRole('button', { name: '返回' }).click()
    await page.locator(PROJECT).waitFor({ state: 'detached' })
    await page.locator('.projects .card').first().waitFor()
    times.push(await tapTo(page, '.projects .card', `${PROJECT} .figures`))
    // Lets the project's own list finish, so that its work doesn't fall into the next round's
    // time.
    await page.locator(`${PROJECT} .projects .card`).first().waitFor()
  }
  report('tap on a project to its name and prices', ms(middle(times)), '150 ms')

  await page.waitForLoadState('networkidle')
  const tasks = await longTasks(page, () => scrollThrough(page, `${PROJECT} .page-body`))
  report('scrolling a project to its end, tasks over 50 ms', tasksText(tasks), '0')

  const { id } = estates.find(({ LPMC }) => LPMC === '湖滨里')!
  await open(page, `/pages/mi/certification/publish/createSale?id=${id}&title=楼盘编辑`)
  await page.getByText('每视频时长≤5分钟').waitFor()
  // The whole loop runs in the page, so messages between Playwright and the browser don't count.
  // Nine letters give nine times, and the fifth in size is reported.
  const strokes = await page.getByLabel('楼盘别名').evaluate(async (box: HTMLInputElement) => {
    const taken: number[] = []
    for (const letter of 'abcdefghi') {
      // The pause lets the work of one letter end before the next is timed.
      await new Promise((done) => setTimeout(done, 100))
      const start = performance.now()
      box.value += letter
      box.dispatchEvent(new Event('input'))
      await new Promise(requestAnimationFrame)
      taken.push(performance.now() - start)
    }
    return taken
  })
  report('keystroke in the filled project form to its frame', ms(middle(strokes)), '50 ms')
}
