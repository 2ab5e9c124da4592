/** Chinese names in Latin letters. Only the address book imports this file, since `pinyin-pro` is large. */
import { pinyin } from 'pinyin-pro'

export const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

const ucfirst = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** Writes 林杰 as "LinJie". The start of the name is read as a family name: 曾 becomes "Zeng", not "Ceng". */
export const chineseToPinYin = (text?: string | null): string =>
  text === undefined || text === null
    ? '#'
    : pinyin(text, { type: 'array', toneType: 'none', surname: 'head', v: true })
        .filter((reading) => /^[a-z\d]+$/i.test(reading))
        .map(ucfirst)
        .join('')

const chineseToInitials = (text: string): string => text.replace(/[^A-Z]/g, '')

export const initialOf = (name?: string | null): string => chineseToInitials(chineseToPinYin(name))[0] ?? '#'

/** Items without a letter are left out. */
export function getGroupByPinyin<T extends Record<string, unknown>>(list: T[] | undefined, key: keyof T = 'name') {
  const filed = list
    ?.map((item) => ({ ...item, py: initialOf([...String(item[key] ?? '')][0]) }))
    .sort((a, b) => String(a[key]).localeCompare(String(b[key])))
  const groups = filed && LETTERS.map((name) => ({ name, value: filed.filter(({ py }) => py === name) }))
  return groups?.filter(({ value }) => value.length)
}
