declare global {
  /** Requests that left before the app's script was there, by address and credential, with their answers' texts. */
  var quorviAhead: Map<string, Promise<[Response, string]>> | undefined
}

/** In ms: after so long a time away the app starts anew. */
export const ABSENCE = 900000

/** Asks for the first feed while the app's script is still on its way. The build writes this function into the first
 *  page as text, so it can import nothing. */
export function askAhead(host: string, absence: number): void {
  if (location.hash !== '#/pages/home/homePage/index') return
  // In a large window the app runs in a frame, which asks for itself.
  if (innerWidth > 600 && innerHeight > 500 && parent === window) return
  try {
    // This page is about to be loaded again.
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
      answer.catch(() => {}) // whoever takes it hears of the failure
      globalThis.quorviAhead.set(`${host}${path} ${authorization}`, answer)
    }
  } catch {
    // Without a storage the app asks by itself.
  }
}
