/** The texts from which the sample news are made, one file a subject: headings, then one entry a line. */
import { readdirSync, readFileSync } from 'node:fs'

export interface Theme {
  /** Under which its posts are filed. */
  topic: string
  /** Drawings and writers that suit the subject. */
  pictures: string[]
  writers: string[]
  /** Title and opening of an article. */
  articles: [string, string][]
  paragraphs: string[]
  micros: string[]
  videos: string[]
  comments: string[]
  questions: { title: string; text: string; answers: string[] }[]
}

const folder = new URL('./texts/', import.meta.url)

const areas =
  '湖滨 五缘湾 会展 集美新城 海沧湾 莲前 同安城北 翔安新店 松柏 江头 杏林湾 马銮湾 枋湖 集美学村 高林 西柯 环岛路 嵩屿 马巷 滨北 软件园三期 刘五店'.split(
    ' ',
  )

/** Each text for each area. Subjects start at different areas, so that neighbours in a feed don't share one. */
const everywhere = (texts: string[], first: number) =>
  areas.flatMap((_, at) => {
    const area = areas[(at + first) % areas.length]!
    return texts.map((text) => text.replaceAll('{区}', area).replaceAll('{月}', String(1 + ((at * 5) % 12))))
  })

function read(file: string, at: number): Theme {
  const [head = '', ...blocks] = readFileSync(new URL(file, folder), 'utf8').split(/^# /m)
  const sections = new Map(
    blocks.map((block) => {
      const [name = '', ...lines] = block.trim().split('\n')
      return [name, lines]
    }),
  )
  const section = (name: string) => sections.get(name) ?? []
  const words = (name: string) => new RegExp(`^${name} (.+)$`, 'm').exec(head)?.[1]?.split(' ') ?? []
  const questions: Theme['questions'] = []
  for (const line of section('问题')) {
    if (line.startsWith('- ')) questions.at(-1)!.answers.push(line.slice(2))
    else questions.push({ title: line.split('｜')[0]!, text: line.split('｜')[1]!, answers: [] })
  }
  return {
    topic: words('话题')[0]!,
    pictures: words('图'),
    writers: words('作者'),
    articles: [...section('文章'), ...everywhere(section('区域'), at * 5)].map(
      (line) => line.split('｜') as [string, string],
    ),
    paragraphs: section('段落'),
    micros: [...section('微文'), ...everywhere(section('区域微文'), at * 5 + 9)],
    videos: [...section('视频'), ...everywhere(section('区域视频'), at * 5 + 15)],
    comments: section('评论'),
    questions,
  }
}

export const themes = readdirSync(folder).toSorted().map(read)
