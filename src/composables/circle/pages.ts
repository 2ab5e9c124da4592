import type { Id } from '@/model/answer'
import { writingKind } from '@/model/circle'
import { push, pageAndBelow, type PageInstance, type PageMoves } from '@/platform/pages'
import { sameId } from '@/utils/sameId'

export const openIntroduction = (id: Id) => push({ path: '/pages/circle/punch', query: { id } })
export const replaceByHome = ({ replace }: PageMoves, id: Id, createId?: Id) =>
  replace({ path: '/pages/circle/info', query: { id, createId } })
/** Goes back to the circle's home page if it is open below. Otherwise the home page replaces the top pages:
 *  `replaced` is their number. */
export function returnToHome(page: PageInstance, id: Id | undefined, replaced = 1): Promise<boolean> {
  const { back, replace } = page
  const steps = pageAndBelow(page).findIndex(
    ({ route, query }) => route === 'pages/circle/info' && sameId(query.id, id),
  )
  return steps > 0 ? back(steps) : replace({ path: '/pages/circle/info', query: { id } }, {}, replaced)
}
/** With a `type` the post shows which circle it is from. */
export const openPost = (id: Id, type?: string) => push({ path: '/pages/circle/details', query: { id, type } })
export const openColumnSettings = (id: Id) => push({ path: '/pages/circle/setUp/special', query: { id } })

export const openChallenge = (id: Id, cadId: Id) => push({ path: '/pages/circle/cardOk', query: { id, cadId } })
export const foundChallenge = (circleId: Id) => push({ path: '/pages/home/circle/foundChallenge', query: { circleId } })

export const openEditor = (id: Id, more = {}) => push({ path: '/pages/circle/edit/editCon', query: { id, ...more } })
export const writeHomework = (id: Id, writeId: Id) =>
  openEditor(id, { writeId, types: writingKind.answer, title: '写作业' })
export const clockIn = (id: Id, challenge: Id) => openEditor(id, { types: writingKind.clockIn, with_check: challenge })
