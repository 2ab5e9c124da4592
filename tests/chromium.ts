/** Finds a Chromium for the tests. */
import type { LaunchOptions } from '@playwright/test'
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
  const executablePath = process.env.CHROMIUM_PATH ?? onPath(names)
  // Without a path and a channel, Playwright uses the Chromium that it has installed itself.
  return executablePath ? { executablePath } : { channel: channels[process.platform] }
}

/** Prefers the complete browser to the headless shell, for measuring the speed that users get. */
export const findWholeChromium = () => findChromium([...browsers, ...shells])
