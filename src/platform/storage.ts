/** Persistent key-value storage: synchronous, values keep their type, an absent key reads as "". */
const PREFIX = 'quorvi:'

function browserStorage(): Storage | undefined {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

const browser = browserStorage()
/** What the browser has no room for, or refuses to keep, lasts until the page is left. */
const memory = new Map<string, string>()

const read = (name: string): string | null => memory.get(name) ?? browser?.getItem(name) ?? null

function write(name: string, text: string): boolean {
  try {
    browser!.setItem(name, text)
    memory.delete(name)
    return true
  } catch {
    memory.set(name, text)
    return false
  }
}

function remove(name: string): void {
  memory.delete(name)
  browser?.removeItem(name)
}

function isLasting(): boolean {
  const probe = `${PREFIX}probe`
  const kept = write(probe, '1')
  remove(probe)
  return kept
}

export const storage = {
  /** False when the browser keeps nothing new. */
  lasting: isLasting(),
  // The type is the caller's promise: what a key holds is fixed by its writers.
  get<T = unknown>(key: string): T | '' {
    try {
      return JSON.parse(read(PREFIX + key) ?? '""') as T
    } catch {
      return '' // damaged
    }
  },
  set(key: string, value: unknown): void {
    if (value === undefined) remove(PREFIX + key)
    else write(PREFIX + key, JSON.stringify(value))
  },
  remove: (key: string): void => remove(PREFIX + key),
  /** Hears a change that another tab has made. A page that the browser had frozen may have missed one. */
  onForeignChange(key: string, hear: () => void): void {
    addEventListener('storage', (event) => [null, PREFIX + key].includes(event.key) && hear())
    for (const event of ['pageshow', 'visibilitychange'])
      addEventListener(event, () => document.visibilityState === 'visible' && hear())
  },
  has: (key: string): boolean => read(PREFIX + key) !== null,
  keys: (): string[] =>
    [...new Set([...Object.keys(browser ?? {}), ...memory.keys()])]
      .filter((key) => key.startsWith(PREFIX))
      .map((key) => key.slice(PREFIX.length)),
}

/** A browser may refuse it, or have no room: the app then works as it would without. */
const within =
  (storage: () => Storage) =>
  <T>(use: (storage: Storage) => T): T | undefined => {
    try {
      return use(storage())
    } catch {
      return undefined
    }
  }
/** The tab's own storage. */
export const withTabStorage = within(() => sessionStorage)
/** The phone's own storage, for what has to outlast the tab. */
export const withPhoneStorage = within(() => localStorage)
