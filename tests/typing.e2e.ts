import { expect, logIn, open, test, top } from './app'
import { compose } from './taps'

test('a pasted phone number can contain blanks, invisible signs and its owner’s name', async ({ page }) => {
  await page.goto('/#/pages/login/phone')
  const phone = page.getByPlaceholder('请输入手机号')
  for (const [pasted, number = '13800138000'] of [
    ['+86 138-0013-8000'],
    ['１３８００１３８０００'],
    ['\u202d138 0013 8000\u202c'],
    ['3栋902 张先生 138 0013 8000（微信同号）'],
    ['0755 8888 8888', '0755 8888 8888'],
    ['\u202d0592-5551234\u202c', '0592-5551234'],
  ] as const) {
    await phone.clear()
    await page.keyboard.insertText(pasted)
    await expect(phone).toHaveValue(number)
  }
  await phone.clear()
  await phone.pressSequentially('+86138001380001')
  await expect(phone).toHaveValue('13800138000')
})

test('a pasted identity number can contain blanks', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/mi/authentication/step2')
  const number = top(page).getByLabel('身份证信息')
  await number.focus()
  await page.keyboard.insertText('３５０２００ 19910412 001x')
  await expect(number).toHaveValue('35020019910412001x')
})

test('digits that an input method composes appear once, without blanks and units', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/mi/homePage/wallet/invoiceTitle/titleEdit')
  await top(page).getByText('企业单位').click()
  const number = top(page).getByLabel('银行账号')
  await number.focus()
  await page.keyboard.type('9')
  for (const dictated of ['12 34', '56元']) {
    for (let end = 1; end <= dictated.length; end++) await compose(page, dictated.slice(0, end))
    await page.keyboard.insertText(dictated)
  }
  await expect(number).toHaveValue('9123456')
})

test('an emoji counts once, and a text that is too long is cut where it was typed', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  await open(page, '/pages/mi/homePage/userFeedback')
  const words = top(page).getByRole('textbox', { name: '内容描述' })
  await words.focus()
  await page.keyboard.insertText('😀'.repeat(299) + '好好')
  await expect(top(page).getByText('300/300')).toBeVisible()
  await expect(words).toHaveValue('😀'.repeat(299) + '好')
  // When the field is full, a letter typed at the beginning is dropped, and not the end of the text.
  await words.press('Home')
  await page.keyboard.insertText('新')
  await expect(words).toHaveValue('😀'.repeat(299) + '好')
  // If a stored text exceeds the limit, typing with an input method doesn't cut it.
  const stored = '长'.repeat(310)
  await words.evaluate((field: HTMLTextAreaElement, text) => (field.value = text), stored)
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Input.imeSetComposition', { text: 'xin', selectionStart: 3, selectionEnd: 3 })
  await cdp.send('Input.insertText', { text: '新' })
  await expect(words).toHaveValue(stored)
})
