/**
 * The texts from which the sample news are made, one file a subject: headings, then one entry a line, with its author
 * after an "@". A text about {区} may have several authors: each writes it once, about a part of town that is near.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { people, userOf, type User } from '../data/people'
import { pick } from '../data/seed'
import { passers } from './cast'

export interface Text {
  text: string
  by: User
}

export interface Theme {
  /** Under which its posts are filed. */
  topic: string
  /** Drawings that suit the subject. */
  pictures: string[]
  /** Title and opening, with "｜" between them. */
  articles: Text[]
  paragraphs: string[]
  micros: Text[]
  videos: Text[]
  comments: string[]
  questions: (Text & { answers: Text[] })[]
}

const folder = new URL('./texts/', import.meta.url)

const areas: Record<string, string> = {
  思明区: '湖滨 会展 莲前 松柏 环岛路 滨北',
  湖里区: '五缘湾 江头 枋湖 高林',
  集美区: '集美新城 杏林湾 集美学村 软件园三期',
  海沧区: '海沧湾 马銮湾 嵩屿',
  同安区: '同安城北 西柯',
  翔安区: '翔安新店 马巷 刘五店',
}
export const placeNames = new RegExp(Object.values(areas).join(' ').replaceAll(' ', '|'))

const names = new Map(people.flatMap((user) => [user.nickname, user.card_name].map((name) => [name, user])))
export const named = (name: string): User => names.get(name)!

/** The lines that suit a text: after an "@" stands what it must speak of. */
export const fitting = (lines: string[], text: string): string[] =>
  lines.map((line) => line.split('@')).flatMap(([line = '', about = '']) => (new RegExp(about).test(text) ? line : []))

let turn = 0
/** Those without a profile take turns. */
const passer = () => userOf(pick(passers, turn++))!

const lastMonth = String(new Date().getMonth() || 12)
const written = new Map<User, number>()
function near(by: User, text: string): Text {
  const count = written.get(by) ?? by.id
  written.set(by, count + 1)
  const known = areas[by.addres?.split('-')[2] ?? ''] ?? Object.values(areas).join(' ')
  return { by, text: text.replaceAll('{区}', pick(known.split(' '), count)).replaceAll('{月}', lastMonth) }
}

function signed(line: string): Text[] {
  const [text = '', authors = ''] = line.split('@')
  if (!text.includes('{区}')) return [{ text, by: authors ? named(authors) : passer() }]
  return authors
    .split(' ')
    .flatMap((name) => (name === '路人' ? [passer(), passer(), passer()] : named(name)))
    .map((by) => near(by, text))
}

function read(file: string): Theme {
  const [head = '', ...blocks] = readFileSync(new URL(file, folder), 'utf8').split(/^# /m)
  const sections = new Map(
    blocks.map((block) => {
      const [name = '', ...lines] = block.trim().split('\n')
      return [name, lines]
    }),
  )
  const section = (name: string) => sections.get(name) ?? []
  const words = (name: string) => new RegExp(`^${name} (.+)$`, 'm').exec(head)?.[1]?.split(' ') ?? []
  const texts = (...parts: string[]) => parts.flatMap(section).flatMap(signed)
  const questions: Theme['questions'] = []
  for (const line of section('问题')) {
    if (line.startsWith('- ')) questions.at(-1)!.answers.push(...signed(line.slice(2)))
    else questions.push({ ...signed(line)[0]!, answers: [] })
  }
  return {
    topic: words('话题')[0]!,
    pictures: words('图'),
    articles: texts('文章', '区域'),
    paragraphs: section('段落'),
    micros: texts('微文', '区域微文'),
    videos: texts('视频', '区域视频'),
    comments: section('评论'),
    questions,
  }
}

export const themes = readdirSync(folder)
  .toSorted()
  .map((file) => read(file))
