/** Texts for figures and personal data. */

export const counterText = (count = 0, unit = '万'): string =>
  count > 10000 ? `${Math.floor(count / 10000)}${unit}` : String(count)

export function cacheText(bytes: number): string {
  if (bytes < 1024) return `${bytes}B`
  const [size, unit] = bytes < 1024 ** 2 ? [1024, 'KB'] : [1024 ** 2, 'MB']
  return `${Math.floor((bytes * 100) / size) / 100}${unit}`
}

export const maskPhone = (phone?: string): string => (phone ?? '').replace(/(\d{2})\d{7}(\d{2})$/, '$1*******$2')

/** Also masks numbers that end with a letter, and numbers that arrive masked in part. */
export const maskIdNumber = (number?: string): string =>
  (number ?? '').replace(/(.{2}).{14}(.{2})$/, `$1${'*'.repeat(14)}$2`)

export const maskName = (name?: string): string => [...(name ?? '')].map((one, at) => (at ? '*' : one)).join('')
