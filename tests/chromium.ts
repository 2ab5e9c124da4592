/** Finds a Chromium for the tests: a setting, the PATH, else Debian's package when this is root on Debian. */
import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

export const phone = { viewport: { width: 375, height: 812 }, isMobile: true, hasTouch: true, locale: 'zh-CN' }

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

function onPath(): string | undefined {
  const places = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)))
  return places.find((place) => {
    try {
      accessSync(place, constants.X_OK)
      return true
    } catch {
      return false
    }
  })
}

export function findChromium(): string {
  const found = process.env.CHROMIUM_PATH ?? onPath()
  if (found) return found
  try {
    execFileSync('apt-get', ['update'], { stdio: 'ignore' })
    execFileSync('apt-get', ['install', '-y', '--no-install-recommends', 'chromium', 'fonts-noto-cjk'], {
      stdio: 'ignore',
    })
  } catch {
    // Not Debian, or not root: the line below says what to do.
  }
  return onPath() ?? fail()
}

function fail(): never {
  console.error('The tests need Chromium: install it, or name it in CHROMIUM_PATH.')
  process.exit(1)
}
