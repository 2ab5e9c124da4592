import { clubs } from '../../server/data/circles'
import '../../server/samples/circleSamples'
import { logIn, open, top } from '../app'
import { longTasks, middle, ms, scrollThrough, tapTo, tasksText, type Bench } from './tools'

const POSTS = 500

export default async function circle({ page, report }: Bench) {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  await page.locator('.paged-row').first().waitFor()
  const taps: number[] = []
  for (let round = 0; round < 5; round++) {
    taps.push(await tapTo(page, 'nav button:nth-of-type(2)', '.circle-tab .essence'))
    await page.getByRole('button', { name: '首页' }).click()
  }
  report('tap on 圈子 to the first featured post', ms(middle(taps)), '150 ms')

  await page.route('**/circles/article-list?*', async (route) => {
    const { data } = (await (await route.fetch()).json()) as { data: { list: object[] } }
    const list = Array.from({ length: POSTS }, (_, at) => ({ ...data.list[at % data.list.length], id: at + 1 }))
    await route.fulfill({ json: { data: { list, total: POSTS, page: 1, pages: 1 } } })
  })
  await open(page, `/pages/circle/info?id=${clubs.find(({ config }) => config.watermark)!.id}`)
  await top(page)
    .locator('.post')
    .nth(POSTS - 1)
    .waitFor({ state: 'attached', timeout: 120_000 })
  const tasks = await longTasks(page, () => scrollThrough(page, '[data-route="pages/circle/info"] .page-body'))
  report(`tasks over 50 ms, scrolling ${POSTS} circle posts with the watermark`, tasksText(tasks), '0')
}
