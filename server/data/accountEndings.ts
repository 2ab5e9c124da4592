/** What happens to a user's records when the account ends. */
import { listingStatus } from '../../src/model/room'
import { removeRemark, posts, remarks } from './circlePosts'
import { formerMemberships, memberships, ownedBy } from './circles'
import { comments, removeComments } from './comments'
import { leads } from './customers'
import { endListing } from './endings'
import { leaveGroups } from './groups'
import { messages, pageOf } from './messages'
import { items, tags } from './news'
import { removeOwnFiles } from './ownFiles'
import { addressOf, type User } from './people'
import { endClubMembership, endItem, endPost, passOnClub } from './postEndings'
import { estateComments, questions, removeEstateComments } from './projects'
import { endFollows } from './relations'
import { rows } from './rooms'
import { dropFrom } from './seed'
import { bankCards } from './wallets'

export function endAccount(one: User): void {
  const isOwn = ({ by }: { by: number }) => by === one.id
  rows
    .filter(({ keeper, agency, status }) => keeper === one.id && !agency && status !== listingStatus.deleted)
    .forEach((row) => endListing(row, listingStatus.deleted))
  items.filter(isOwn).forEach(endItem)
  dropFrom(tags, ({ uid }) => uid === one.id)
  removeComments([...comments.values()].filter(isOwn))
  ownedBy([one.id]).forEach(passOnClub)
  posts.filter(isOwn).forEach(endPost)
  for (const { id } of remarks.filter(isOwn)) removeRemark(id)
  memberships.filter(({ uid }) => uid === one.id).forEach(endClubMembership)
  // A member's card may have the user's real name.
  for (const row of formerMemberships) if (row.uid === one.id) Object.assign(row, { name: '', introduction: '' })
  removeEstateComments(estateComments.filter(isOwn))
  dropFrom(questions, isOwn)
  dropFrom(leads, isOwn)
  endFollows(one)
  leaveGroups(one)
  // Deletes notices that contain the user's name, such as "… accepted your friend request".
  dropFrom(messages, ({ from, path }) => !from && path === pageOf(one))
  bankCards.delete(one.id)
  forget(one)
  removeOwnFiles(one)
}

/** Empties the user's record. It isn't deleted, since records of other users refer to it. */
function forget(one: User): void {
  const { id, uuid, u_number, created_at } = one
  for (const name of Object.keys(one)) delete (one as unknown as Record<string, unknown>)[name]
  Object.assign(one, { id, uuid, u_number, created_at })
  Object.assign(one, { nickname: '已注销用户', avatar: addressOf('seed/f7.svg'), phone: '' })
}
