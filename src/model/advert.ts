import type { Id } from './answer'

export interface Advert {
  id: Id
  GGLX: '开屏广告' | '信息流广告'
  /** The splash picture. If `GGSC_KPTP` is empty, it is `GGSC_KPDP`. */
  GGSC_KPTP?: string
  GGSC_KPDP?: string
  /** The picture in a feed. */
  GGSC_CGDT_DAN?: string
  /** The title in a feed. */
  GGBT?: string
  /** The reader has closed the advert. */
  is_delete?: boolean
  /** The landing page. */
  LDYLJ?: string
}
