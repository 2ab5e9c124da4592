/** Writes contact sheets of the pages into `shots`: `npm run shots [area] [part of a path]`. */
import { chromium } from '@playwright/test'
import { mkdirSync, rmSync } from 'node:fs'
import sharp from 'sharp'
import { logIn, newPhone } from './app'
import { startBackEnd } from './backEnd'
import { findChromium, phone } from './chromium'
import { screensOf } from './screens'
import { areas, byAccount, faultsOf, visitsOf } from './visit'

const [only, part = ''] = process.argv.slice(2)
if (only && !areas.includes(only)) {
  console.error(`There is no area "${only}". The areas are ${areas.join(', ')}.`)
  process.exit(1)
}
const { SHOTS_WIDTH = phone.viewport.width, SHOTS_TEXT, SHOTS_WHOLE } = process.env
const viewport = { ...phone.viewport, width: Number(SHOTS_WIDTH) }
const [COLUMNS, ROWS, GAP] = [5, 2, 24]
const cell = { width: viewport.width + GAP, height: viewport.height + GAP }

interface Shot {
  path: string
  picture: Buffer
}

const caption = (path: string) =>
  Buffer.from(
    `<svg width="${cell.width}" height="${GAP}"><text y="17" font-size="13" font-family="sans-serif" fill="#fff">${path.slice(-52)}</text></svg>`,
  )

async function writeSheet(file: string, shots: Shot[]) {
  const width = cell.width * Math.min(shots.length, COLUMNS)
  const height = cell.height * Math.ceil(shots.length / COLUMNS)
  const layers = shots.flatMap(({ path, picture }, at) => {
    const [left, top] = [(at % COLUMNS) * cell.width + GAP / 2, Math.floor(at / COLUMNS) * cell.height]
    return [
      { input: caption(path), left: left - GAP / 2, top },
      { input: picture, left, top: top + GAP },
    ]
  })
  await sharp({ create: { width, height, channels: 3, background: '#444' } })
    .composite(layers)
    .toFile(file)
  console.log(file)
}

const browser = await chromium.launch(findChromium())
for (const area of only ? [only] : areas) {
  const { origin, stop } = await startBackEnd()
  const shots: Shot[] = []
  const visits = (await visitsOf(area)).filter(({ path }) => path.includes(part))
  for (const [account, own] of byAccount(visits)) {
    const page = await newPhone(browser, { ...phone, viewport, baseURL: origin })
    if (account !== 'guest') await logIn(page, account)
    for (const visit of own) {
      const storage = { ...visit.storage, ...(SHOTS_TEXT && { fontScale: Number(SHOTS_TEXT) }) }
      for (const fault of await faultsOf(page, { ...visit, storage }, true)) console.warn(fault)
      const pictures = await screensOf(page, SHOTS_WHOLE ? 3 : 0)
      shots.push(...pictures.map((picture, at) => ({ path: at ? `${visit.path} +${at}` : visit.path, picture })))
    }
    await page.context().close()
  }
  stop()
  rmSync(`shots/${area}`, { recursive: true, force: true })
  mkdirSync(`shots/${area}`, { recursive: true })
  for (let sheet = 1; shots.length; sheet++)
    await writeSheet(`shots/${area}/${sheet}.png`, shots.splice(0, COLUMNS * ROWS))
}
await browser.close()
