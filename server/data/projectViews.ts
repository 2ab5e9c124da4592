/** Communities and projects as the app sees them, and the comments below them and below listings. */
import type { Project } from '../../src/model/project'
import type { Viewer } from './people'
import { memberOf } from './agencies'
import { publicAgency, contactById, personById } from './agencyViews'
import { adviserLikes, estateCommentLikes, estateCollections, estateLikes } from './projects'
import { mayEdit } from './projectRights'
import type { Estate, EstateComment } from './projectTypes'

export const showComment = (comment: EstateComment, me: Viewer) => {
  const { id, nickname, avatar } = personById(comment.by)
  return {
    id: comment.id,
    comment_user: { comment_user_id: id, comment_user_nickname: nickname, comment_user_avatar: avatar },
    comment_content: comment.content,
    comment_order: comment.pinned ? 1 : 0,
    parent_id: comment.parent,
    is_like: estateCommentLikes.has(me, comment.id),
    like_count: comment.likes + estateCommentLikes.count(comment.id),
    created_at: comment.created_at,
  }
}

const some = (project: Estate, names: string): Project =>
  Object.fromEntries(names.split(' ').map((name) => [name, project[name]])) as Project

export const placeOf = (project: Estate) =>
  some(project, 'id uuid LRLX LPMC LPBC LPFM SSCQ SSSQ LPDZ XZDZ lat lng DJ ZLDS ZHS KFQY XQ_DMZP')

export const legacyNames = ({ LPMC, SSCQ = '', XZDZ, LPDZ }: Estate) => ({
  name: LPMC,
  address: SSCQ.split('-').slice(1).join('') + (XZDZ || LPDZ || ''),
})

/** For the older page `businessDetails`, which shows only a project's first house type. The page expects the total
 *  price in 元, not in 万元. */
export function legacyOffer(project: Estate) {
  const [type, building] = [project.house_type[0], project.building?.[0]]
  const offer = type && {
    CKZJ: Math.round(Number(type.CKZJ) * 10_000) || '',
    JZMJ: type.MJ,
    CKJJ: project.sell?.[0]?.CKJJ ?? project.DJ ?? '',
    JZLX: project.installment?.[0]?.JZLX ?? building?.JSLX ?? '',
    ZXBZ: building?.ZX ?? '',
    SFYDT: building?.SFYDT ?? '',
  }
  const GP = String(project.created_at ?? '').slice(0, 10)
  return { ...legacyNames(project), GP, ND: building?.JCND ?? '', detail: offer ? [offer] : [] }
}

export const estateCard = (project: Estate): Project => ({
  ...placeOf(project),
  ...some(project, 'LPBQ LPMJ XSZT KFS PP SLDZ JDSJ SFYZ sell house_type status hots with_user created_at'),
  projectId: project.id,
  // `RecommendRow.vue` reads the same facts by these names.
  name: project.LPMC,
  cover: project.LPFM,
  district: project.SSCQ?.split('-')[2],
  square: project.LPMJ ?? '',
  heat: project.hots,
  mechanism: publicAgency(project.with_mechanism),
})

export function showEstate(project: Estate, me: Viewer): Project {
  const { advisers, fresh: _fresh, ...record } = project
  return {
    ...record,
    is_like: estateLikes.has(me, project.id),
    is_flow: estateCollections.has(me, project.id),
    like_count: (project.like_count ?? 0) + estateLikes.count(project.id),
    collection_number: (project.collection_number ?? 0) + estateCollections.count(project.id),
    // The phone number of `with_user` is public only while this user is a member of the project's agency.
    user: (memberOf({ id: project.with_user }, project.with_mechanism) ? contactById : personById)(project.with_user),
    writer: { id: project.with_user },
    editable: mayEdit(project, me),
    mechanism: publicAgency(project.with_mechanism),
    consultant: advisers.map(({ id, user }) => {
      const { avatar, nickname, phone } = contactById(user)
      return { id, XM: nickname, SJ: phone, user: { avatar }, is_like: adviserLikes.has(me, id) }
    }),
  }
}
