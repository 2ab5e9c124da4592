import type { DictEntry } from '../types'
import { customerLists } from './customer'
import { roomLists } from './room'

/** The label of a stored value, and the empty text for one that the list does not hold. */
export function selectDictLabel(list: readonly DictEntry[], value: unknown): string {
  return list.find((entry) => entry.value === String(value))?.name ?? ''
}

export async function getRoomDicts(key: keyof typeof roomLists): Promise<readonly DictEntry[]> {
  return Object.hasOwn(roomLists, key) ? roomLists[key] : []
}

export default {
  ...customerLists,
  /** The estates a customer can want; the demand form puts the server's list in its place. */
  projectList: [] as readonly DictEntry[],
  selectDictLabel,
  getRoomDicts,
}
