/** What a peer wrote or attached, made fit to show. */
import { settings } from '@/settings'

/** Whatever a peer gives as a key stands behind the image host: no message makes the app fetch from elsewhere. */
export const chatFile = (key: string): string => settings.httpImage + key

export interface TextPart {
  text: string
  link?: string
  /** The picture that stands for the text. */
  emoji?: string
}

const LINK = /((?:https?:\/\/|www\.)[-\w+&@#/%?=~|!:,.;]+[-\w+&@#/%=~|])/

/** What the pattern's one group matches stands at the odd places. */
const parts = (text: string, pattern: RegExp, special: (text: string) => TextPart): TextPart[] =>
  text.split(pattern).flatMap((piece, at) => (at % 2 ? special(piece) : piece ? { text: piece } : []))

export const withLinks = (text: string): TextPart[] =>
  text.includes('<')
    ? [{ text }]
    : parts(text, LINK, (link) => ({ text: link, link: link.startsWith('www.') ? `http://${link}` : link }))

export const withEmoji = (text: string, pictures: Record<string, string>): TextPart[] =>
  parts(text, /(\[[^[\]]+\])/, (code) => ({ text: code, emoji: pictures[code] }))

/** With one decimal, cut off. */
export function sizeText(bytes: number): string {
  const step = [1, 2, 3].findIndex((power) => bytes < 1024 ** power)
  return step < 0 ? 'err' : Math.floor((bytes / 1024 ** step) * 10) / 10 + ['B', 'KB', 'MB'][step]!
}

export const shortName = (name: string): string =>
  name.length < 30 ? name : `${name.slice(0, 15)}...${name.slice(-15)}`
