import type { ListAnswer } from '@/model/answer'
import { readPage } from '@/utils/answers'

/** Converts the rows of a list answer. Rows for which `convert` returns nothing are left out. */
export function mapPage<T, R>(answer: ListAnswer<T>, convert: (row: T) => R | undefined): { data: R[] } {
  return { ...answer, data: readPage<T>(answer).rows.flatMap((row) => convert(row) ?? []) }
}
