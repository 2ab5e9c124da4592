/*
 * Measures the article editor: the first opening on new phones, then typing in a long article.
 * That article is created through the API from within the page, so the page must be logged in
 * first, which the second call of `openEditor` does.
 */
import type { Page } from '@playwright/test'
import { logIn, open, top } from '../app'
import { longTasks, ms, tapTo, tasksText, type Bench } from './tools'

async function openEditor(page: Page) {
  await logIn(page, 'reader')
  await page.goto('/#/pages/redact/send')
  await top(page).getByText('草稿箱(').waitFor()
  return tapTo(page, 'nav button:nth-child(2)', '[aria-label="正文"][contenteditable]')
}

export default async function publish({ page, report, firstTime }: Bench) {
  report('tap on 文章 to an editor that takes input', ms(await firstTime(openEditor)), '600 ms')
  await openEditor(page)

  // Each block has 50 × 10 = 500 characters and one picture, so 20 blocks make 10,000 characters
  // and 20 pictures.
  const block = (at: number) =>
    `<p>${'看房先看通勤再看房。'.repeat(50)}</p><p><img src="/oss/seed/park-${at}w.svg"></p>`
  const uuid = await page.evaluate(
    async (contnet) => {
      const { token } = JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string }
      // `contnet` is sent under the parameter's own name, so renaming the parameter would change
      // the request.
      const body = JSON.stringify({ title: '长文', contnet, news_type: 0, is_release: 0 })
      const answer = await fetch('/app/v2/news/create', {
        method: 'POST',
        body,
        headers: { authorization: `Bearer ${token}` },
      })
      return ((await answer.json()) as { uuid: string }).uuid
    },
    Array.from({ length: 20 }, (_, at) => block(at)).join(''),
  )
  await open(page, `/pages/redact/article/articleEdit?id=${uuid}`)
  // Each block has two paragraphs, so index 20 is the text of the eleventh block, in the middle of
  // the article.
  await top(page).locator('[aria-label="正文"] p').nth(20).click()
  await page.waitForLoadState('networkidle')
  const tasks = await longTasks(page, () =>
    page.keyboard.type('通勤四十分钟以内 is fine\n再写一段'.repeat(2), { delay: 60 }),
  )
  report('typing in 10,000 characters and 20 pictures: tasks over 50 ms', tasksText(tasks), '0')
}
