/** Makes a record. When the last try got no answer and its text has been changed since, the server tells what had been
 *  made of it: that takes the changes. The call names its `record`. */
export const makeOnce = <R>(made: Promise<R>, change: (earlier: R) => Promise<R>): Promise<R> =>
  made.catch((failure: { earlier?: R } | undefined) =>
    failure?.earlier ? change(failure.earlier) : Promise.reject(failure),
  )
