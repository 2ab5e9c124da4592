/*
 * Walks through the older property pages in a browser as a user would, and checks what they show.
 * The first test follows one listing as a logged-in reader: its facts, the places nearby, the
 * buttons that lead away from it, and the favourite. The second opens two detail pages by address
 * and tries to send a question. The third goes from a list to a sample project.
 */
import { expect, logIn, test, top } from './app'
import { button, isAt, said, tab } from './taps'

const NAME = '湖滨里 南北通透 满五唯一'

test('the older page shows a real listing, and can collect it', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/houseDetail/more/used')
  await top(page).getByText(NAME).click()
  for (const text of ['568万', '47892.07元/㎡', '62000㎡', '小区花园、运动场地', '湖滨站(地铁站)直线0.31km'])
    await expect(top(page)).toContainText(text)

  const nearest = top(page).locator('.around li').first()
  for (const [kind, place] of Object.entries({
    教育: '湖滨花园幼儿园',
    医疗: '湖滨三里医院',
    生活: '湖滨西里购物广场',
  })) {
    await tab(page, kind).click()
    await expect(nearest).toContainText(place)
  }
  await button(page, '举报').click()
  await isAt(page, 'operation/report')
  await page.goBack()
  await button(page, '咨询楼层').click()
  await isAt(page, 'privateChat')
  await expect(top(page).locator('header')).toContainText('林晓雯')
  await page.goBack()

  const star = top(page).locator('footer').getByRole('button', { name: '收藏' })
  // The expected state is the opposite of the one found, so the test works whether or not the
  // listing is already collected: `true` gives `false`, and anything else gives `true`.
  const after = String((await star.getAttribute('aria-pressed')) !== 'true')
  await top(page).locator('.photo-bar').getByRole('button', { name: '收藏' }).click()
  await said(page, '操作成功')
  await expect(star).toHaveAttribute('aria-pressed', after)
  // A reload drops what the page holds in memory, so the choice must have been stored.
  await page.reload()
  await expect(star).toHaveAttribute('aria-pressed', after)
})

test('a question that can’t be sent reports no success, and its text is kept', async ({ page }) => {
  for (const name of ['secondDetails', 'rentalDetails']) {
    await page.goto(`/#/pages/houseDetail/${name}/index?id=30001`)
    await expect(top(page)).toHaveAttribute('data-route', new RegExp(name))
    await expect(top(page).locator('.q-price').first()).toHaveText('568万')
    const field = top(page).getByPlaceholder('友善是交流的起点')
    await button(page, '我要提问').click()
    await field.fill('有车位吗')
    await button(page, '提问').click()
    await said(page, '暂未开放')
    await button(page, '取消').click()
    await button(page, '我要提问').click()
    await expect(field).toHaveValue('有车位吗')
    // A click beside the form is the second way to close it, and must keep the text as 取消 does.
    await top(page)
      .locator('.van-overlay')
      .click({ position: { x: 180, y: 100 } })
    await button(page, '我要提问').click()
    await expect(field).toHaveValue('有车位吗')
    await button(page, '取消').click()
    await expect(field).toBeHidden()
  }
})

test('the sample projects exist in the local back end', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/house/listing/details/houseDetails')
  await top(page).getByText('沧海云庐').click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/houseDetail/index')
  await expect(top(page).locator('h1')).toContainText('沧海云庐')
})
