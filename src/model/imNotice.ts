/** The title and text of the notification of an IM cloud message. */
import { cut, lengthOf } from '@/utils/written'

const kinds = {
  text: ['发来一段文字', ''],
  image: ['发来一张图片', '[图片消息]'],
  video: ['发来一个视频', '[视频消息]'],
  audio: ['发来一段语音', '[语音消息]'],
  order: ['发来一份订单', '[订单消息]'],
} as const
export type SentType = keyof typeof kinds

export function noticeOf(name: string, type: string, text = '') {
  const [deed, shownAs] = Object.hasOwn(kinds, type) ? kinds[type as SentType] : kinds.text
  return { title: `${name}${deed}`, body: shownAs || (lengthOf(text) < 50 ? text : `${cut(text, 30)}...`) }
}
