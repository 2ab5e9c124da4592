/** What an agent does in the forms of a deal and of its contract. */
import type { Page } from '@playwright/test'
import { expect } from './app'
import { button, chooseFiles, fill, isAt, pick, press, refused } from './taps'

export async function attachPaper(page: Page, name: string): Promise<void> {
  // The wait for the response starts before the file is chosen, because a quick upload could
  // otherwise answer before anyone listens.
  const uploaded = page.waitForResponse(/file\/upload/)
  await chooseFiles(button(page, '选择附件'), { name, mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') })
  await uploaded
  await expect(page.getByText('上传中')).toBeHidden()
}

export async function signContract(page: Page, amounts: Record<string, string>): Promise<void> {
  await pick(page, '签约时间')
  await fill(page, amounts)
  await attachPaper(page, '合同.pdf')
  // Nothing is filled in again between the two presses of 提交, so the form must keep its values and
  // its attachment after the first.
  await refused(page, '/room/', () => press(page, '提交'), '提交成功')
  await press(page, '提交')
  await isAt(page, 'myRoom')
}
