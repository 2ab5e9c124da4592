import type { Id } from '@/model/answer'
import { push } from '@/platform/pages'

export const openFactSheet = (id: Id) => push({ path: '/pages/houseDetail/more/houseInformation', query: { id } })
