import type { Advert } from '@/model/advert'
import type { Answer, Done } from '@/model/answer'
import type { Ids, Query } from './arguments'
import { get, post } from './endpoint'

type EventArg = Ids<'id'> & { action: 'watch' | 'click' }

export const getAdvertList = get.params<Query, Answer<Advert[]>>('/advertisement/list')
export const advertAction = post.body<EventArg, Done>('/advertisement/{id}/action/{action}')

// Part of the interface, called by no page
export const getShopList = get.params<Query, Answer<Advert[]>>('/user/adv')
