/** Finds sample listings and projects, and opens pickers in forms. */
import type { Page } from '@playwright/test'
import { people } from '../server/data/people'
import { estates } from '../server/data/projects'
import { agentReviews } from '../server/data/roomRecords'
import { rows } from '../server/data/rooms'
import { top } from './app'
import { formRow } from './taps'

/** An agency's published listing, if possible the test agent's own. */
export function agentsRow(LRLX: string, JYLX: string) {
  const fitting = rows.filter(
    ({ room, status, agency }) => agency && status === 5 && room?.LRLX === LRLX && room.JYLX === JYLX,
  )
  const row = fitting.find(({ keeper }) => keeper === people[1]!.id) ?? fitting[0]!
  return { ...row, room: row.room! }
}
export const reviewedRow = [...agentReviews.keys()][0]!
export const projectNamed = (name: string) => estates.find(({ LPMC }) => LPMC === name)!

export const openPicker = (page: Page, label: string) => formRow(page, label).locator('.picker-row').click()

export async function chooseCommunity(page: Page, name: string) {
  await openPicker(page, '楼盘')
  await page.getByPlaceholder('请输入楼盘名称').fill(name)
  await top(page).getByRole('button', { name }).first().click()
}
