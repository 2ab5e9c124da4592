/** The device, its window and the app's version, and random ids. */
import { storage } from './storage'

interface Edges {
  top: number
  bottom: number
  left: number
  right: number
}

export interface SystemInfo {
  platform: 'android' | 'ios'
  /** Name and version together. */
  system: string
  osName: string
  osVersion: string
  /** Only a native shell on Android knows it. */
  osAndroidAPILevel?: number
  language: string
  appName: string
  appVersion: string
  appVersionCode: number
  deviceId: string
  deviceBrand: string
  deviceModel: string
  pixelRatio: number
  screenWidth: number
  screenHeight: number
  windowWidth: number
  /** The full app area, title bar included. */
  windowHeight: number
  statusBarHeight: number
  safeArea: Edges & { width: number; height: number }
  safeAreaInsets: Edges
}

export const version = { name: '2.8.0', code: 280 }

function insets(): Edges {
  const probe = document.createElement('div')
  probe.style.cssText =
    'position:fixed;visibility:hidden;padding:env(safe-area-inset-top) env(safe-area-inset-right) env(safe-area-inset-bottom) env(safe-area-inset-left)'
  document.body.append(probe)
  const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(probe)
  probe.remove()
  const [top, right, bottom, left] = [paddingTop, paddingRight, paddingBottom, paddingLeft].map(
    (side) => parseFloat(side) || 0,
  ) as [number, number, number, number]
  return { top, bottom, left, right }
}

/** Returns 32 random hex digits. `crypto.randomUUID` needs a secure origin, but a phone may open the app over plain
 *  HTTP. */
export const randomId = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte.toString(16).padStart(2, '0')).join('')

export function lastingId(key: string): string {
  const stored = storage.get<string>(key)
  if (stored) return stored
  const made = randomId()
  storage.set(key, made)
  return made
}

const isApple = () => /iPhone|iPad|iPod/.test(navigator.userAgent)

/** `VITE_PLATFORM` overrides what the browser says. */
const platform = () =>
  (import.meta.env.VITE_PLATFORM as SystemInfo['platform'] | undefined) ?? (isApple() ? 'ios' : 'android')

export function systemInfo(): SystemInfo {
  const { innerWidth: width, innerHeight: height } = window
  const edges = insets()
  const [, model = ''] = /Android [^;]+; ([^;)]+)/.exec(navigator.userAgent) ?? []
  const [, named, release = ''] = /(Android|OS) ([\d._]+)/.exec(navigator.userAgent) ?? []
  const osName = named === 'OS' ? 'iOS' : (named ?? navigator.platform)
  const osVersion = release.replaceAll('_', '.')
  return {
    platform: platform(),
    system: `${osName} ${osVersion}`.trim(),
    osName,
    osVersion,
    language: navigator.language,
    appName: 'Quorvi',
    appVersion: version.name,
    appVersionCode: version.code,
    deviceId: lastingId('deviceId'),
    deviceBrand: isApple() ? 'Apple' : (model.split(' ')[0] ?? ''),
    deviceModel: isApple() ? 'iPhone' : model,
    pixelRatio: window.devicePixelRatio,
    screenWidth: width,
    screenHeight: height,
    windowWidth: width,
    windowHeight: height,
    statusBarHeight: edges.top,
    safeAreaInsets: edges,
    safeArea: {
      top: edges.top,
      left: edges.left,
      right: width - edges.right,
      bottom: height - edges.bottom,
      width: width - edges.left - edges.right,
      height: height - edges.top - edges.bottom,
    },
  }
}

/** Whether this is a computer. `systemInfo().platform` doesn't tell: even on a computer it is "android" or "ios". */
export const isComputer = (): boolean => matchMedia('(pointer: fine)').matches

/** Responsive units, each 1/750 of the window's width, in whole px. */
export const rpxToPx = (units: number) => Math.floor((units * window.innerWidth) / 750)
