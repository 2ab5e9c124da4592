/** An agent's actions in the customer book. */
import type { Page } from '@playwright/test'
import { top } from './app'

export const BOOK = '/pages/mi/Customer'

export const card = (page: Page, name: string) => top(page).locator('.customer').filter({ hasText: name })
