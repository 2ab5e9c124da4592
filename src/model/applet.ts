import type { Flag, Id } from './answer'

/** The user's two lists of mini-programs. */
export const appletKind = { followed: 1, used: 2 } as const

export interface MiniProgram {
  id: Id
  /** The id with which the messenger launches the applet. */
  applet_id: string
  title: string
  img_url: string
  is_subscriptions?: Flag
}
