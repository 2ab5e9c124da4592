/*
 * Joins the customer lists, an initially empty project list and two lookup functions in one
 * default export. Room lists stay out of it and are reached through `getRoomDicts`, because both
 * groups use names such as `entrustList` for different lists.
 */
import type { DictEntry } from '../types'
import { customerLists } from './customer'
import { roomLists } from './room'

/**
 * Searches the first column only. Numbers match their text, and an unknown value gives an empty
 * string.
 */
export function selectDictLabel(list: readonly DictEntry[], value: unknown): string {
  return list.find((entry) => entry.value === String(value))?.name ?? ''
}

export async function getRoomDicts(key: keyof typeof roomLists): Promise<readonly DictEntry[]> {
  return Object.hasOwn(roomLists, key) ? roomLists[key] : []
}

/**
 * The spread creates a new, unfrozen object, so `projectList` can be replaced while the customer
 * lists themselves stay frozen.
 */
export default {
  ...customerLists,
  /** Empty: the demand form asks the server for the projects. */
  projectList: [] as readonly DictEntry[],
  selectDictLabel,
  getRoomDicts,
}
