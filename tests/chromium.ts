/** Finds a Chromium for the tests, or installs it on Debian. */
import type { LaunchOptions } from '@playwright/test'
import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

export const phone = {
  viewport: { width: 375, height: 812 },
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
}

/** Chromium's arguments that save processor time: it starts fewer processes and threads, and optimizes scripts less,
 *  since most tests run them only for seconds. */
export const launchArguments = [
  '--in-process-gpu',
  '--enable-features=NetworkServiceInProcess2',
  '--js-flags=--max-opt=1,--single-threaded-gc',
]

const browsers = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
/** Chromium's headless shell, which needs less processor time. */
const shells = ['chromium-headless-shell', 'chrome-headless-shell']
/** Browsers that aren't in the `PATH`. Playwright knows their usual places. */
const channels: Partial<Record<NodeJS.Platform, string>> = { win32: 'msedge', darwin: 'chrome' }
const packages = ['chromium', 'chromium-headless-shell', 'fonts-noto-cjk']

function onPath(names: string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return places.find((place) => {
    try {
      accessSync(place, constants.X_OK)
      return true
    } catch {
      return false
    }
  })
}

export function findChromium(names = [...shells, ...browsers]): Pick<LaunchOptions, 'executablePath' | 'channel'> {
  const found = process.env.CHROMIUM_PATH ?? onPath(names)
  if (found) return { executablePath: found }
  const channel = channels[process.platform]
  if (channel) return { channel }
  try {
    execFileSync('apt-get', ['update'], { stdio: 'ignore' })
    execFileSync('apt-get', ['install', '-y', '--no-install-recommends', ...packages], { stdio: 'ignore' })
  } catch {
    // The package can't be installed, for example without root. Then `fail` says what to do.
  }
  return { executablePath: onPath(names) ?? fail() }
}

/** Prefers the complete browser to the headless shell, for measuring the speed that users get. */
export const findWholeChromium = () => findChromium([...browsers, ...shells])

function fail(): never {
  console.error('The tests need Chromium: install it, or name it in CHROMIUM_PATH.')
  process.exit(1)
}
