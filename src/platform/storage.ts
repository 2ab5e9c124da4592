/** Persistent key-value storage of JSON values: synchronous, an absent key reads as "". */
const PREFIX = 'quorvi:'

function browserStorage(): Storage | undefined {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

const browser = browserStorage()
/** Holds the values that the browser can't store, for example because it has no room. A reload loses them. */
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
  /** False when the browser can't store new values. */
  lasting: isLasting(),
  // The caller states the type; nothing checks it.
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
  /** Calls `hear` when another tab has changed the key, and whenever this tab is shown again: a frozen tab may have
   *  missed a change. */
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

/** The result is undefined if the browser refuses access to the storage, or if `use` throws, for example because the
 *  storage is full. */
const within =
  (storage: () => Storage) =>
  <T>(use: (storage: Storage) => T): T | undefined => {
    try {
      return use(storage())
    } catch {
      return undefined
    }
  }
export const withTabStorage = within(() => sessionStorage)
export const withPhoneStorage = within(() => localStorage)
