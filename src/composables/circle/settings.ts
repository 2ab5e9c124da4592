/** A circle's configuration, for the pages that show and change it. */
import { computed } from 'vue'
import { circleManage, circleManageEdit } from '@/api/circle'
import { useAct, type ActOptions } from '@/composables/action'
import { useLoad, type LoadOptions } from '@/composables/load'
import { text, useQuery } from '@/composables/query'
import type { Id } from '@/model/answer'
import { hasRole, circleRole, type Circle } from '@/model/circle'
import type { CircleConfig } from '@/model/circleSettings'
import { usePage } from '@/platform/pages'
import { merged } from '@/utils/changesOf'
import { readCircle } from './circle'

export type ConfigChanges = Partial<CircleConfig>

/** The choices for a setting. The picker shows the `name`; the row shows the `text`, or else the `name`. */
export type SettingChoices = { value: number; name: string; text?: string }[]

type Options = Pick<LoadOptions<unknown>, 'everyShow'> & Pick<ActOptions, 'busy' | 'done'>

export function useCircleSettings({ everyShow, busy, done }: Options = {}) {
  const act = useAct()
  const { id } = useQuery({ id: text })

  async function read(): Promise<{ circle: Circle; config: CircleConfig } | undefined> {
    const [circle, { data: config }] = await Promise.all([readCircle(id), circleManage({ circles_id: id })])
    return circle && config && { circle, config }
  }
  const load = useLoad(() => id && read(), { everyShow, edited: true })
  const send = (changes: ConfigChanges) => circleManageEdit({ circles_id: id, ...changes })

  /** Saves a form's settings. Settings that the user hasn't changed keep the value that the server has now. */
  async function sendAll(form: ConfigChanges, loaded: ConfigChanges, read: (config: CircleConfig) => ConfigChanges) {
    const { data } = await circleManage({ circles_id: id })
    await send(merged({ stored: read(data), loaded, form }))
  }

  async function write(changes: ConfigChanges) {
    // The user may change several settings quickly. `of: changes` makes each change an action of its own. Otherwise
    // `act` would ignore a change while an earlier one is being saved.
    const stored = await act(() => send(changes), { of: changes, busy, done })
    if (stored) Object.assign(load.data.value?.config ?? {}, changes)
    await load.reload()
  }

  /** Whether the user owns the circle. False until the settings have loaded. */
  const editable = computed(() => hasRole(load.data.value?.circle, circleRole.owner))
  return { id, load, editable, sendAll, write }
}

export const newOrder = (rows: { id: Id }[]) => rows.map(({ id }, sort) => ({ id, sort }))

export function useSaveAndLeave(busy: string, done?: string, delay = 0) {
  const act = useAct()
  const { back } = usePage()
  let saved = false
  return async (work: () => unknown): Promise<void> => {
    if (saved || !(await act(work, { busy, done }))) return
    saved = true
    setTimeout(back, delay)
  }
}
