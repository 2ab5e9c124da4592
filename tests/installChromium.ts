/** Installs Chromium for the browser tests if there is none. Start it with `node --import tsx`: the command `tsx` catches
 *  Ctrl+C, and the installation would go on. */
import { chromium } from '@playwright/test'
import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { findChromium } from './chromium'

const packages = ['chromium', 'chromium-headless-shell', 'fonts-noto-cjk']

function install(): void {
  console.log('Installing Chromium for the tests, which takes a minute or two ...')
  try {
    execFileSync('apt-get', ['update'], { stdio: 'ignore' })
    execFileSync('apt-get', ['install', '-y', '--no-install-recommends', ...packages], { stdio: 'ignore' })
  } catch {
    // Without root, or on a system without these packages. The complete browser comes last, since `isInstalled` looks
    // for it.
    execFileSync('npx', ['playwright', 'install', 'chromium-headless-shell', 'chromium'], { stdio: 'inherit' })
  }
}

const { executablePath, channel } = findChromium()
const isInstalled = executablePath || channel || existsSync(chromium.executablePath())
if (!isInstalled)
  try {
    install()
  } catch {
    console.error('The tests need Chromium: install it, or name it in CHROMIUM_PATH.')
    process.exitCode = 1
  }
