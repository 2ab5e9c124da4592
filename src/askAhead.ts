declare global {
  /** Answers to requests that were sent before the app's script had loaded. The key is the address and the
   *  `authorization` header, separated by a space. */
  var quorviAhead: Map<string, Promise<[Response, string]>> | undefined
}

/** In ms. After a longer absence the app may restart. */
export const LONG_ABSENCE = 900000

/** Requests the first feed while the app's script is still loading. The build copies only this function into
 *  `index.html`, so it can use neither imports nor other code of this file. */
export function askAhead(host: string, absence: number): void {
  if (location.hash !== '#/pages/home/homePage/index') return
  // In a large window the app runs in a frame, and the frame makes these requests.
  if (innerWidth > 600 && innerHeight > 500 && parent === window) return
  try {
    // After a long absence the app may restart, and would make these requests twice.
    if (Date.now() - Number(localStorage.getItem('quorvi:hideTime')) > absence) return
    const session = JSON.parse(localStorage.getItem('quorvi:user') ?? '""')
    const authorization = `${session.token_type ?? 'Bearer'} ${session.token ?? 'guest'}`
    globalThis.quorviAhead = new Map()
    for (const path of [`/api/news/recommend?page=1&uid=${session.userinfo?.id ?? 0}`, '/app/v2/news/recommend/top']) {
      const answer = fetch(host + path, {
        headers: { authorization },
        cache: 'no-store',
        signal: AbortSignal.timeout(60000),
      }).then(async (response): Promise<[Response, string]> => [response, await response.text()])
      answer.catch(() => {}) // the client handles the failure when it takes the answer
      globalThis.quorviAhead.set(`${host}${path} ${authorization}`, answer)
    }
  } catch {
    // If the browser's storage can't be read, or an older browser lacks `AbortSignal.timeout`, the app makes these
    // requests later, as usual.
  }
}
