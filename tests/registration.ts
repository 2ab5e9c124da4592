/** Helpers for the certification forms. */
import type { Locator, Page } from '@playwright/test'
import { expect, top } from './app'
import { button, chooseFromAlbum, type Files } from './taps'

export const pictures = {
  any: 'public/static/quorvi/demo10.jpg',
  front: 'public/static/quorvi/id-front.png',
  back: 'public/static/quorvi/id-back.png',
}

export const box = (page: Page, name: string) => top(page).getByRole('textbox', { name, exact: true })

export const pickPicture = (tile: Locator, picture: Files = pictures.any) => chooseFromAlbum(tile, picture)

export async function fillTiles(page: Page, picture?: Files): Promise<void> {
  const empty = top(page).locator('.document-tile > .empty')
  for (let left = await empty.count(); left; left--) {
    await pickPicture(empty.first(), picture)
    await expect(empty).toHaveCount(left - 1)
  }
  await expect(top(page).getByText('上传中')).toHaveCount(0)
}

export async function enterCode(page: Page): Promise<void> {
  await button(page, '获取验证码').click()
  await box(page, '手机验证码').fill('123456')
}

export async function fillRegistration(page: Page): Promise<void> {
  await expect(button(page, '上传委托书')).toBeAttached()
  await fillTiles(page)
  const texts = {
    开户银行: '海峡银行',
    银行账号: '6222021001',
    联系电话: '0592-5800000',
    机构账号名称: '晴川里',
    运营负责人姓名: '陈一舟',
    机构联系邮箱: 'hi@example.com',
  }
  for (const [name, text] of Object.entries(texts)) await box(page, name).fill(text)
  for (const name of ['机构类型', '行业类型']) {
    await button(page, name).click()
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByRole('button', { name: '确定' })).toBeHidden()
  }
  await enterCode(page)
}
