/*
 * Measures three screens of a circle for a logged-in reader: its home, the post editor and the
 * member list. The first figure searches the loaded scripts for library code. For the other two,
 * `page.route` answers the app's requests with made-up data, so no sample has to be that large,
 * and each route must be set before the screen that asks for the data opens.
 */
import { posts } from '../../server/data/circlePosts'
import { clubs } from '../../server/data/circles'
import '../../server/samples/circleSamples'
import { logIn, open, top } from '../app'
import { longTasks, middle, ms, tasksText, type Bench } from './tools'

const { id } = clubs.find(({ title }) => title === '我们上车了')!

export default async function circleAdmin({ page, report }: Bench) {
  const scripts: Promise<string>[] = []
  // A body that can't be read becomes an empty text, so one lost response doesn't reject the
  // `Promise.all` below.
  page.on('response', (answer) => answer.url().endsWith('.js') && scripts.push(answer.text().catch(() => '')))
  await logIn(page, 'reader')
  await page.goto(`/#/pages/circle/info?id=${id}`)
  await top(page).locator('.post').first().waitFor()
  const libraries = (await Promise.all(scripts)).filter((code) =>
    /fallbackTolerance|too big to be stored in a QR/.test(code),
  )
  report('drag and QR libraries in the script of a circle’s home', String(libraries.length), '0')

  await page.route('**/circles/article-detail?*', (route) => {
    // The content has 995 × 10 = 9,950 characters, and the 42 typed below bring it to 9,992.
    const images = Array.from({ length: 9 }, (_, at) => `seed/park-${at}.svg`)
    return route.fulfill({ json: { data: { content: '看房先看通勤再看房。'.repeat(995), images } } })
  })
  await open(page, `/pages/circle/edit/editCon?id=${id}&releaseDex=${posts[0]!.id}`)
  await top(page).locator('textarea').click()
  await page.waitForLoadState('networkidle')
  const tasks = await longTasks(page, () =>
    page.keyboard.type('通勤四十分钟以内 is fine\n再写一段'.repeat(2), { delay: 60 }),
  )
  report('typing in a circle post of 10,000 characters and 9 pictures: tasks over 50 ms', tasksText(tasks), '0')

  await page.route('**/circles/user-list?*', (route) => {
    const user = Array.from({ length: 1000 }, (_, uid) => ({
      uid,
      role: 5,
      role_text: '成员',
      user_model: { nickname: `圈友${uid}` },
    }))
    return route.fulfill({ json: { data: { administration: [], user } } })
  })
  await open(page, `/pages/circle/setUp/member?id=${id}`)
  await top(page).getByText('圈友0').waitFor()
  const keystrokes: number[] = []
  // Each word replaces the whole field, so the list narrows, widens, returns to all members and
  // narrows again.
  for (const word of ['7', '77', '7', '', '3'])
    keystrokes.push(
      await top(page)
        .getByPlaceholder('搜索成员')
        .evaluate(async (field: HTMLInputElement, typed) => {
          const start = performance.now()
          field.value = typed
          field.dispatchEvent(new Event('input'))
          // The frame callback runs before the frame is drawn. The timer set inside it fires in a
          // later task, so the drawing of the new list counts too.
          await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
          return performance.now() - start
        }, word),
    )
  report('a search keystroke among 1,000 members to the new list', ms(middle(keystrokes)), '100 ms')
}
