import type { Demand } from '@/model/customer'
import { demandName } from '@/model/demandSummary'
import { changesToSend } from '@/utils/changesOf'

const like = (one: Demand) => (other: Demand) => demandName(other) === demandName(one)

/** The `stored` demands with what the form has changed of those that it was `loaded` with: added, removed, edited. */
export function demandsToSend(form: readonly Demand[], loaded: readonly Demand[], stored: readonly Demand[]): Demand[] {
  const changes = new Map(form.map((one) => [demandName(one), changesToSend(one, loaded.find(like(one)))]))
  const isRemoved = (one: Demand) => loaded.some(like(one)) && !form.some(like(one))
  const isChanged = (one: Demand) => Object.keys(changes.get(demandName(one))!).length > 0
  return [
    ...stored.filter((one) => !isRemoved(one)).map((one) => ({ ...one, ...changes.get(demandName(one)) })),
    ...form.filter((one) => !stored.some(like(one)) && isChanged(one)),
  ]
}
