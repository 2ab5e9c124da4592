/** Prevents a race between requests whose answers may overtake each other. `await latest(request)` settles for the
 *  latest request only. For an older one it never does, so nothing after it runs, not even `catch` or `finally`. */
export function useLatest() {
  let latest = 0
  return <T>(request: Promise<T>): Promise<T> => {
    const asked = ++latest
    return new Promise((resolve, reject) => {
      request.then(
        (answer) => asked === latest && resolve(answer),
        (failure) => asked === latest && reject(failure),
      )
    })
  }
}
