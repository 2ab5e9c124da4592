/** How chats show messages: links and emoji in texts, and the address, size and name of files. */
import { settings } from '@/settings'

/** The image host always comes first, so that the key can't name another host. */
export const chatFileAddress = (key: string): string => settings.httpImage + key

export interface TextPart {
  text: string
  link?: string
  /** The address of the picture to show in place of a code such as "[偷笑]". */
  emoji?: string
}

const LINK = /((?:https?:\/\/|www\.)[-\w+&@#/%?=~|!:,.;]+[-\w+&@#/%=~|])/

/** `pattern` needs one capturing group. */
const parts = (text: string, pattern: RegExp, special: (text: string) => TextPart): TextPart[] =>
  text.split(pattern).flatMap((piece, at) => (at % 2 ? special(piece) : piece ? { text: piece } : []))

export const withLinks = (text: string): TextPart[] =>
  text.includes('<')
    ? [{ text }]
    : parts(text, LINK, (link) => ({ text: link, link: link.startsWith('www.') ? `http://${link}` : link }))

export const withEmoji = (text: string, pictures: Record<string, string>): TextPart[] =>
  parts(text, /(\[[^[\]]+\])/, (code) => ({ text: code, emoji: pictures[code] }))

export function sizeText(bytes: number): string {
  const step = [1, 2, 3].findIndex((power) => bytes < 1024 ** power)
  return step < 0 ? 'err' : Math.floor((bytes / 1024 ** step) * 10) / 10 + ['B', 'KB', 'MB'][step]!
}

export const shortName = (name: string): string =>
  name.length < 30 ? name : `${name.slice(0, 15)}...${name.slice(-15)}`
