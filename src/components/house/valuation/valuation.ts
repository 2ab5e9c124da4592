import type { Id } from '@/model/answer'
import { trimTrailingZeros } from '@/model/houseFacts'
import type { Valuation } from '@/model/valuation'

export type ValuationResult = Partial<Valuation> & { room_num?: Id }

export const roomCounts = ['1室', '2室', '3室', '4室', '4室以上'].map((name, at) => ({ name, value: at + 1 }))

export const figureText = (figure?: number) => trimTrailingZeros(Number(figure) || 0)
