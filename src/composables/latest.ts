/** `await latest(request)` settles only for the latest request. For an older one it never does: nothing after it runs,
 *  not even `catch` or `finally`. */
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
