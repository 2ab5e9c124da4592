import { fact, type Fact } from '@/components/detail/facts'
import type { Customer } from '@/model/customer'
import { demandName, demandSummary } from '@/model/demandSummary'

export const demandFacts = ({ demand = [] }: Partial<Customer>, options?: Parameters<typeof demandSummary>[1]) =>
  demand.map((one) => fact(`${demandName(one)}:`, demandSummary(one, options)))

export const followFact = ({ follow, watch }: Partial<Customer>): Fact => ({
  ...fact('最近跟进:', follow?.at(-1)?.content || '暂无跟进'),
  end: ` | ${watch?.length ? '已带看' : '未带看'}`,
})
