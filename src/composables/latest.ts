/** Ignores outdated answers. If a newer request begins before the answer to `await latest(request)`, this `await` never
 *  ends: nothing after it runs, not even `catch` or `finally`. */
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
