import type { Flag, Id } from './answer'

export interface MiniProgram {
  id: Id
  /** The id with which the messenger launches the applet. */
  applet_id: string
  title: string
  img_url: string
  is_subscriptions?: Flag
}
