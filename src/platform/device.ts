export const vibrateLong = (): void => void navigator.vibrate?.(400)

/** Some answers hold a phone number as a number. */
export const dial = async (phone: string | number): Promise<void> => {
  location.href = `tel:${String(phone).replace(/[^\d+*#,]/g, '')}`
}

export const badge = {
  set: (count: number): void => {
    const set = count ? navigator.setAppBadge?.(count) : navigator.clearAppBadge?.()
    set?.catch(() => {}) // a browser that shows no badge is no failure
  },
}

export function lockPortrait(): () => void {
  const orientation = screen.orientation as (ScreenOrientation & { lock?(to: string): Promise<void> }) | undefined
  const locked = orientation?.lock?.('portrait-primary').then(
    () => true,
    () => false,
  )
  return () => void locked?.then((held) => held && orientation!.unlock())
}
