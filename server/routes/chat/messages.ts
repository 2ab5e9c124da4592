/** Notices, mentions, and the feeds of the messages tab. */
import * as user from '../../../src/api/user'
import { mentionCover, activityKind, type Message, type Notice } from '../../../src/model/message'
import { newsType } from '../../../src/model/news'
import { answer, refuse, type Ask } from '../../answers'
import { conversationsOf } from '../../data/chats'
import { mixedPage } from '../../data/feeds'
import { itemBehind, messages, wordsOf, type StoredMessage } from '../../data/messages'
import { items } from '../../data/news'
import { hasBlocked, isMine, mayRead } from '../../data/newsRights'
import { coverOf, speakerOn } from '../../data/newsViews'
import type { User } from '../../data/people'
import { follows } from '../../data/relations'
import { JOINT } from '../../data/roomTypes'
import { same, stamp } from '../../data/seed'
import { entryOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { refreshUnread } from '../../push'
import '../../samples/messages'

// Messages

/** Whether to hide a message because the reader has blocked its sender. If it announces the answer to a question that
 *  the reader has paid for, it always shows. */
const isUnwanted = (message: StoredMessage, me: User) =>
  !!message.from && !message.bought && hasBlocked(me, message.from, itemBehind(message))

/**
 * The handlers below reach messages through this function, directly or through `chosen`. A message
 * that is somebody else's or unwanted is therefore not listed, counted, changed or deleted.
 */
const own = (ask: Ask, type?: string) => {
  const me = ask.user()
  const rows = messages.filter((one) => one.to === me.id && (!type || one.type === type) && !isUnwanted(one, me))
  // `top` holds the time of pinning, so the message pinned last comes first. The sort is stable
  // and works on a copy: unpinned messages keep their stored order, and `messages` itself stays
  // untouched.
  return rows.toSorted((a, b) => b.top - a.top)
}
/**
 * Somebody else's message gives the same 404 as one that does not exist.
 */
const chosen = (ask: Ask, name: string) =>
  own(ask).find(({ id }) => same(id, ask.arg[name])) ?? refuse(404, '消息不存在')

/** Only the older message centre reads `message` and `news`. */
const show =
  (me: User) =>
  (message: StoredMessage): Message => {
    const { id, title, image, path, read_at, created_at } = message
    const content = wordsOf(message.content)
    const item = itemBehind(message)
    const by = message.from === undefined ? undefined : speakerOn(item, message.from, me)
    // The message itself shows even if the reader may not read the item behind it, but then
    // without cover and without `news`.
    const open = mayRead(item, me) ? item : undefined
    const isVideo = open?.news_type === newsType.video
    // A video has one cover, its first; other items join theirs into one string with JOINT.
    const cover = open && (isVideo ? open.cover[0] : coverOf(open, me).join(JOINT))
    return {
      id,
      data: {
        title,
        content,
        image,
        path,
        notify_flag: !cover ? mentionCover.none : isVideo ? mentionCover.video : mentionCover.pictures,
      },
      detail: cover ? { cover } : null,
      users: by ? { user: by } : null,
      message: { image: by?.avatar ?? image, title: by ? `${by.nickname}${title}了你` : title, content },
      news: open ? { news_type: open.news_type, uuid: open.uuid } : null,
      read_at,
      created_at,
    }
  }

answer([user.noticeMessageList, user.notifyList], (ask) => {
  const rows = own(ask, ask.text('type'))
  // Without a page the caller gets the whole list in one answer.
  return ask.text('page') ? paged(ask, rows, show(ask.user())) : ok(rows.map(show(ask.user())))
})
/**
 * Shared ending of the operations that change messages: the unread count is refreshed after the
 * change, so it must be called last.
 */
function changed(ask: Ask) {
  refreshUnread(ask.user())
  return done
}
const read = (name: string) => (ask: Ask) => {
  // `??=` keeps the time of the first reading when a message is opened again.
  chosen(ask, name).read_at ??= stamp()
  return changed(ask)
}
answer(user.messageRead, read('message_id'))
answer(user.messageReadAll, (ask) => {
  // Without an id the limit is Infinity and the whole type is marked. With ids 9, 7 and 5 and a
  // limit of 7, message 9 stays unread, as it may have arrived after the page was loaded.
  const last = ask.number('message_id', Infinity)
  for (const message of own(ask, ask.text('type_flag'))) if (message.id <= last) message.read_at ??= stamp()
  return changed(ask)
})
answer(user.messageTop, (ask) => {
  // Pinning again does not unpin; it renews the time and moves the message to the front.
  chosen(ask, 'message_id').top = Date.now()
  return changed(ask)
})
const remove = (name: string) => (ask: Ask) => {
  // `chosen` refuses before splice runs, so indexOf cannot return -1 and remove the last message
  // by mistake.
  messages.splice(messages.indexOf(chosen(ask, name)), 1)
  return changed(ask)
}
answer(user.delMessage, remove('message_id'))
answer(user.noticeMessageDelete, remove('id'))

// The same messages as the older message centre shows them

const explained = { notify: '系统', call_me: '互动', push: '推荐' }
/**
 * The title is taken from `show`, so a message with a sender reads the same in both centres, as
 * nickname, title and 了你.
 */
const notice =
  (me: User) =>
  (stored: StoredMessage): Notice => ({
    id: stored.id,
    title: show(me)(stored).message!.title,
    notice_explain: explained[stored.type],
    desc: wordsOf(stored.content),
    path: stored.path ?? '/pages/home/homePage/index',
    status: stored.read_at ? 1 : 0,
    created_at: stored.created_at,
  })
const unread = (ask: Ask, type?: string) => own(ask, type).filter(({ read_at }) => !read_at)

answer([user.newsstatistics, user.notifyCount], (ask) => ok({ notice: unread(ask, 'notify').length }))
// `chat` counts conversations, not messages: one chat with five unread messages adds 1, and a
// muted one adds nothing.
answer(user.messageCountNum, (ask) =>
  ok({
    notify: unread(ask, 'notify').length,
    call_me: unread(ask, 'call_me').length,
    chat: conversationsOf(ask.user()).filter(({ unread_count, relation }) => unread_count && !relation.IsMute).length,
  }),
)
answer(user.noticelist, (ask) => ({ ...done, list: own(ask, 'notify').map(notice(ask.user())) }))
answer(user.pushlists, (ask) => ({ ...done, list: own(ask, 'push').map(notice(ask.user())) }))
answer(user.dynamiclist, (ask) => ({ ...done, list: own(ask, 'call_me').map(notice(ask.user())) }))
answer(user.notifyType, (ask) => {
  // Any other type, or none, falls back to 'notify'.
  const rows = own(ask, entryOf({ DYNAMIC: 'call_me', PUSH: 'push' }, ask.text('type')) ?? 'notify')
  // '1' selects the read messages; other values select the unread ones.
  return ok(rows.filter(({ read_at }) => !!read_at === (ask.text('is_read') === '1')).map(notice(ask.user())))
})
answer(user.readnotice, read('notice_id'))
answer(user.delnotice, remove('notice_id'))

answer(user.dynamicList, (ask) => {
  const me = ask.user()
  const wanted = items.filter((item) => !isMine(item, me))
  // Recommendations take in strangers and put the highest heat first. The other feed keeps to
  // people the reader follows and leaves out anonymous items, whose presence there would hint at
  // the author.
  const rows =
    ask.number('action') === activityKind.recommended
      ? wanted.toSorted((a, b) => b.heat - a.heat)
      : wanted.filter((item) => follows.has(me, item.by) && !item.anonymous)
  return { ...done, data: { data: mixedPage(ask, rows) } }
})
