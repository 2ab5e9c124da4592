/**
 * Answers may overtake each other. `await latest(request)` goes on for the latest request only:
 * whoever waits for an older one never does, so its answer, failure and `finally` change nothing.
 */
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
