export const vibrateLong = (): void => void navigator.vibrate?.(400)

export const dial = async (number: string): Promise<void> => {
  location.href = `tel:${number.replace(/[^\d+*#,]/g, '')}`
}

export const badge = {
  set: (count: number): void => {
    const set = count ? navigator.setAppBadge?.(count) : navigator.clearAppBadge?.()
    set?.catch(() => {}) // a browser that shows no badge is no failure
  },
}
