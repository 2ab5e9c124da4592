/** Reads the sample news from the files in `texts`, one file for each subject. An item's first line may end with "@"
 *  and the author's name. An empty line ends an article. */
import { readdirSync, readFileSync } from 'node:fs'
import { people, userOf, type User } from '../data/people'
import { pick } from '../data/seed'
import { usersWithoutProfile } from './cast'

export interface SampleText {
  text: string
  by: User
}

export interface Essay {
  title: string
  paragraphs: string[]
  by: User
}

export interface Theme {
  /** The topic of its posts. */
  topic: string
  /** The interests that it belongs to. */
  categories: string[]
  /** Drawings that suit the subject. */
  pictures: string[]
  articles: Essay[]
  micros: SampleText[]
  videos: SampleText[]
  comments: string[]
  questions: (SampleText & { answers: SampleText[] })[]
}

const folder = new URL('./texts/', import.meta.url)

const names = new Map(people.flatMap((user) => [user.nickname, user.card_name].map((name) => [name, user])))
export const userNamed = (name: string): User => names.get(name)!

/** The sample comments that suit an article's text. "转让费真是玄学。@转让费" suits only texts that match the pattern
 *  after the "@". */
export const commentsFitting = (comments: string[], text: string): string[] =>
  comments
    .map((line) => line.split('@'))
    .flatMap(([line = '', about = '']) => (new RegExp(about).test(text) ? line : []))

let next = 0
/** Users without a profile take turns. */
const passer = () => userOf(pick(usersWithoutProfile, next++))!

const lastMonth = String(new Date().getMonth() || 12)

function signed(line: string): SampleText {
  const [text = '', author] = line.split('@')
  return { text, by: author ? userNamed(author) : passer() }
}

function essay(block: string): Essay {
  const [head = '', ...paragraphs] = block.replaceAll('{月}', lastMonth).split('\n')
  const { text: title, by } = signed(head)
  return { title, paragraphs, by }
}

function read(file: string): Theme {
  const [head = '', ...blocks] = readFileSync(new URL(file, folder), 'utf8').split(/^# /m)
  const sections = new Map(
    blocks.map((block) => {
      const [name = '', ...lines] = block.trim().split('\n')
      return [name, lines.join('\n')]
    }),
  )
  const section = (name: string) => sections.get(name)!.split('\n')
  const words = (name: string) => new RegExp(`^${name} (.+)$`, 'm').exec(head)?.[1]?.split(' ') ?? []
  const questions: Theme['questions'] = []
  for (const line of section('问题')) {
    if (line.startsWith('- ')) questions.at(-1)!.answers.push(signed(line.slice(2)))
    else questions.push({ ...signed(line), answers: [] })
  }
  return {
    topic: words('话题')[0]!,
    categories: words('分类'),
    pictures: words('图'),
    articles: sections.get('文章')!.split('\n\n').map(essay),
    micros: section('微文').map(signed),
    videos: section('视频').map(signed),
    comments: section('评论'),
    questions,
  }
}

export const themes = readdirSync(folder)
  .filter((file) => /^[^.]+\.txt$/.test(file))
  .toSorted()
  .map((file) => read(file))
