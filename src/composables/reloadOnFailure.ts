/** Calls `reload` when `work` fails, because the shown record may be out of date: somebody else may have changed it, or
 *  the work succeeded and only the answer was lost. */
export function reloadOnFailure<T>(work: Promise<T>, reload: () => unknown): Promise<T> {
  work.catch(reload)
  return work
}
