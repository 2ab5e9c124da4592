import { fact } from '@/components/detail/facts'
import type { Customer } from '@/model/customer'
import { demandName, demandSummary } from '@/model/demandSummary'

export const demandFacts = ({ demand = [] }: Partial<Customer>, options?: Parameters<typeof demandSummary>[1]) =>
  demand.map((one) => fact(`${demandName(one)}:`, demandSummary(one, options)))

export const followSummary = ({ follow, watch }: Partial<Customer>): string =>
  `${follow?.at(-1)?.content || '暂无跟进'} | ${watch?.length ? '已带看' : '未带看'}`
