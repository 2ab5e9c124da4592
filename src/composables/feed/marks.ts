/** Likes and collects of news items. */
import { homeCollectActive, homeLike } from '@/api/news'
import { toggleFlag, type Mark } from '@/composables/action'
import { isOn } from '@/utils/flags'
import { tellItemChange } from './itemChange'

const WINDOW = 500
let lastTap = -WINDOW
/** Returns true at most once in half a second, so that a double tap counts as one tap. */
export function isFirstTap(): boolean {
  const now = performance.now()
  if (now - lastTap < WINDOW) return false
  lastTap = now
  return true
}

/** The request's `type` for taking a like back. `VideoFeed` sends `dislike`, other pages send `unlike`. Both have the
 *  same effect. */
export type Unlike = 'unlike' | 'dislike'
const kinds = {
  like: {
    name: '点赞',
    send: (uuid: string, on: boolean, unlike: Unlike) => homeLike({ new: uuid, type: on ? 'like' : unlike }),
  },
  collect: {
    name: '收藏',
    send: (uuid: string, on: boolean) => homeCollectActive({ new: uuid, type: on ? 'collect' : 'uncollect' }),
  },
}
export type MarkKind = keyof typeof kinds

/** Likes or collects an item, or undoes that. `done` and `failed` are texts for the caller's toast. */
export async function markItem<T extends object>(
  kind: MarkKind,
  uuid: string,
  places: readonly [T, ...T[]],
  { unlike = 'unlike', ...mark }: Mark<T> & { unlike?: Unlike },
) {
  const { name, send } = kinds[kind]
  const on = !isOn(places[0][mark.flag])
  const accepted = await toggleFlag(`${kind} ${uuid}`, places, mark, () => send(uuid, on, unlike))
  if (accepted) tellItemChange({ uuid, [kind]: on })
  const action = on ? name : `取消${name}`
  return { on, accepted, done: `${action}成功`, failed: `${action}失败请重试` }
}
