/** Finds a sample circle by its name, and a post on the current page by its words. */
import type { Page } from '@playwright/test'
import { clubs } from '../server/data/circles'
import '../server/samples/circleSamples'
import { top } from './app'

export const idOf = (name: string) => clubs.find(({ title }) => title === name)!.id

export const post = (page: Page, words: string) => top(page).locator('.post', { hasText: words })
