import type { ListAnswer } from '@/model/answer'
import { readPage } from '@/utils/answers'

/** The same page of a list with its rows in another form; a row that gives none is left out. */
export function mapPage<T, R>(answer: ListAnswer<T>, convert: (row: T) => R | undefined): { data: R[] } {
  return { ...answer, data: readPage<T>(answer).rows.flatMap((row) => convert(row) ?? []) }
}
