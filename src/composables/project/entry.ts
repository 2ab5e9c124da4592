/** What the forms that enter a project share. */
import { watch } from 'vue'
import { getDistrict } from '@/api/district'
import { getProvince } from '@/api/public'
import { secondHouseDetail } from '@/api/room'
import { useLoad, type Load } from '@/composables/load'
import type { Id } from '@/model/answer'
import type { Project } from '@/model/project'
import { ShowToast } from '@/platform/dialogs'

/** A form's values under the names of its rows. */
export type FormValues = Record<string, unknown>

export const textsOf = (record: object | undefined, names: readonly string[]): Record<string, string> =>
  Object.fromEntries(names.map((name) => [name, String((record as FormValues | undefined)?.[name] ?? '')]))

/** Loads the project that a form edits. `fill` puts the project's values into the form, and returns a falsy value if
 *  the part to edit, such as a building, no longer exists. If the form adds a new part, omit `fill`: then nothing is
 *  loaded. */
export function useStoredProject(id: string, fill?: (project: Project) => unknown, failureText?: string) {
  const read = async () => {
    if (!fill) return true
    const { data } = await secondHouseDetail({ id })
    return Boolean(data?.id && fill(data)) || undefined
  }
  const load = useLoad(() => id && read(), { failureText, edited: Boolean(fill) })
  watch(load.state, (state) => state === 'empty' && failureText && ShowToast(failureText))
  return load
}

/** Districts of different cities can have the same name, so the search starts at the province. */
async function businessDistrictsOf(region: string): Promise<string[]> {
  let id: Id | undefined
  for (const name of region.split('-')) {
    const { data } = await getProvince({ params: id === undefined ? { level: 1 } : { id } })
    id = data.find(({ title }) => title === name)?.id
    if (id === undefined) return []
  }
  const { districts } = await getDistrict({ keywords: id! })
  return (districts[0]?.districts ?? []).map(({ name }) => name)
}

/** The business districts of the model's region. A change of the region clears the chosen business district. */
export function useBusinessDistricts(model: FormValues): Load<string[]> {
  const names = useLoad(() => (model.SSCQ ? businessDistrictsOf(String(model.SSCQ)) : undefined))
  watch(
    () => model.SSCQ,
    () => {
      model.SSSQ = ''
      void names.reload({ clear: true })
    },
  )
  return names
}
