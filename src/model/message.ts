import type { Id } from './answer'
import type { Person } from './user'

/** `action` of `dynamicList`: whether to load news items by followed authors, or the most popular ones. */
export const activityKind = { followed: 1, recommended: 2 } as const
export type ActivityKind = (typeof activityKind)[keyof typeof activityKind]

/** `notify_flag`: the cover that a mention shows. */
export const mentionCover = { none: 0, pictures: 1, video: 4 } as const

/** Notices ("notify") or mentions ("call_me"). */
export type InboxKind = 'notify' | 'call_me'

export interface Message {
  id: number
  data: {
    title: string
    content: string
    image?: string
    /** The page that a mention opens. */
    path?: string
    /** One of `mentionCover`. */
    notify_flag?: Id
  }
  /** The cover of the item that the mention is about: one key, or several joined by `|-=-|`. */
  detail?: { cover?: string } | null
  users?: { user: Person } | null
  /** What the older message centre shows of the mention. `title` says who has done what, `image` is that person's
   *  avatar. */
  message?: { image?: string; title: string; content: string }
  news?: { news_type: number; uuid: string } | null
  /** Empty while unread. */
  read_at: string | null
  created_at: string
}

export interface Notice {
  id: number
  title: string
  notice_explain?: string
  desc?: string
  /** The page that the notice opens. */
  path: string
  /** 1 once read. */
  status: number
  created_at: string
}

export const LONGEST_GROUP_NAME = 10

export interface GroupChat {
  /** Requests about the group send this as `imid`. */
  id: Id
  /** The group's id in the chat service. */
  uuid: string
  name: string
  avatar: string
  /** The creator. */
  user_id: Id
  /** The members' ids as JSON text of a list of texts. */
  userList: string
}

/** `im_user_id` is the id for a group's `userList`. */
export interface Contact {
  im_user_id: Id
  nickname: string
  avatar: string
}

/** An entry of the phone's address book. */
export interface BookEntry {
  name: string
  phone: string
}

export interface FoundUser extends Person {
  im_user_id?: Id
}

export interface FriendRequest {
  id: number
  /** The person who is asked. */
  uuid: string
  name: string
  avatar: string
  /** The person who asks. */
  user_id: Id
  u_name: string
  u_avatar: string
  /** 0: not answered yet. */
  is_agree: number
}
