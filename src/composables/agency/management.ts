/** The lists of contracts, performance and finance, each with filters for the month and for sales or leases. */
import { reactive, watch } from 'vue'
import { usePagedList } from '@/composables/pagedList'
import type { Id, ListAnswer } from '@/model/answer'
import { useRestoredState } from '@/composables/view'
import type { DealType } from '@/model/customer'
import { usePage } from '@/platform/pages'
import { clock } from '@/utils/clock'

interface ManagementFilters {
  type_flag: DealType | null
  /** As 2024-05; empty for all times. */
  month: string
}

function periodOf(month: string) {
  if (!month) return { month: Date.now() }
  const first = clock(month)
  return { month: first.valueOf(), start_time: `${month}-01`, end_time: first.endOf('month').format('YYYY-MM-DD') }
}

type Request<F> = Omit<ManagementFilters & F, 'month'> & ReturnType<typeof periodOf> & { page: number; limit: number }

/** `own` are the page's further filters. */
export function useManagedList<T extends { id: Id }, F extends object>(
  own: F,
  load: (request: Request<F>) => Promise<ListAnswer<T>>,
) {
  const page = usePage()
  const filters = reactive({ type_flag: null, month: '', ...own }) as ManagementFilters & F
  useRestoredState('filters', filters)
  const key = ({ id }: T) => id
  const list = usePagedList((paging) => load({ ...filters, ...periodOf(filters.month), ...paging }), { key })
  watch(
    filters,
    () => {
      page.body?.scrollTo({ top: 0 })
      void list.reload({ clear: true })
    },
    { immediate: true },
  )
  return { filters, list, key }
}
