/** Calls `reload` when the work fails, because what is shown may be outdated. After a refusal somebody else may have
 *  changed the record. After a lost answer the change may have been made. */
export function reloadOnFailure<T>(work: Promise<T>, reload: () => unknown): Promise<T> {
  work.catch(reload)
  return work
}
