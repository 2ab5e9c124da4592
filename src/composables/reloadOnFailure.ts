/** Calls `reload` when the work fails: somebody else may have changed the record, or only the answer got lost. */
export function reloadOnFailure<T>(work: Promise<T>, reload: () => unknown): Promise<T> {
  work.catch(reload)
  return work
}
