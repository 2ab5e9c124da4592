import type { Flag, Id } from './answer'

export interface MiniProgram {
  id: Id
  /** The messenger's own id, which launches it. */
  applet_id: string
  title: string
  img_url: string
  is_subscriptions?: Flag
}
