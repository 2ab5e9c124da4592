/** Adverts on the splash page and in the feeds. */
import * as advert from '../../../src/api/advert'
import type { Advert } from '../../../src/model/advert'
import { answer } from '../../answers'
import { done, paged } from '../../lists'

const adverts: Advert[] = [
  { id: 28_001, GGLX: '开屏广告', GGSC_KPTP: 'seed/splash-dawn.webp', LDYLJ: '' },
  { id: 28_002, GGLX: '开屏广告', GGSC_KPTP: '', GGSC_KPDP: 'seed/splash-home.webp', LDYLJ: '' },
  { id: 28_003, GGLX: '开屏广告', GGSC_KPTP: 'seed/splash-lights.webp', LDYLJ: '/calc/' },
  { id: 28_004, GGLX: '信息流广告', GGSC_CGDT_DAN: 'seed/estate-5w.svg', LDYLJ: '/calc/' },
  { id: 28_005, GGLX: '信息流广告', GGSC_CGDT_DAN: '', LDYLJ: '' },
]
answer(advert.getAdvertList, (ask) => paged(ask, ask.page > 1 ? [] : adverts))
answer(advert.advertAction, () => done)
