import type { Answer } from '@/model/answer'
import type { Listing } from '@/model/room'
import type { Ids } from './arguments'
import { get } from './endpoint'
import type { Bag } from './endpoint'

// Part of the interface, called by no page
export const getRoom = get.object<Ids<'id'>, Answer<Listing>>('/room/ershoufang/{id}')
export const getTheme = get.object<Bag, Answer<Bag>>('/user/theme')
