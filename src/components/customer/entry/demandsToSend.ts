import type { Demand } from '@/model/customer'
import { demandName } from '@/model/demandSummary'
import { changesOf, merged } from '@/utils/changesOf'

const like = (one: Demand) => (other: Demand) => demandName(other) === demandName(one)

/** Three-way merge: the `stored` demands with everything that the form has added, removed or edited since it `loaded`
 *  them. */
export function demandsToSend(form: readonly Demand[], loaded: readonly Demand[], stored: readonly Demand[]): Demand[] {
  const isChanged = (one: Demand) => Object.keys(changesOf(one, loaded.find(like(one)))).length > 0
  const kept = stored.flatMap((one) => {
    const edited = form.find(like(one))
    const before = loaded.find(like(one))
    if (edited) return merged<Demand>({ stored: one, loaded: before, form: changesOf(edited, before) })
    return before ? [] : one
  })
  return [...kept, ...form.filter((one) => !stored.some(like(one)) && isChanged(one))]
}
