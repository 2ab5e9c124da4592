/** Persistent key-value storage: synchronous, values keep their type, an absent key reads as "". */
const PREFIX = 'quorvi:'

interface Shelf {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
  removeItem(key: string): void
  keys(): string[]
}

function browserShelf(): Shelf | undefined {
  try {
    const probe = `${PREFIX}probe`
    localStorage.setItem(probe, '1')
    localStorage.removeItem(probe)
    return {
      getItem: (key) => localStorage.getItem(key),
      setItem: (key, value) => localStorage.setItem(key, value),
      removeItem: (key) => localStorage.removeItem(key),
      keys: () => Object.keys(localStorage),
    }
  } catch {
    return undefined
  }
}

function memoryShelf(): Shelf {
  const items = new Map<string, string>()
  return {
    getItem: (key) => items.get(key) ?? null,
    setItem: (key, value) => void items.set(key, value),
    removeItem: (key) => void items.delete(key),
    keys: () => [...items.keys()],
  }
}

const lasting = browserShelf()
const shelf = lasting ?? memoryShelf()

export const storage = {
  /** False when the browser keeps nothing: values then last until the page is left. */
  lasting: lasting !== undefined,
  // The type is the caller's promise: what a key holds is fixed by its writers.
  get<T = any>(key: string): T | '' {
    const text = shelf.getItem(PREFIX + key)
    return text === null ? '' : (JSON.parse(text) as T)
  },
  set(key: string, value: unknown): void {
    if (value === undefined) shelf.removeItem(PREFIX + key)
    else shelf.setItem(PREFIX + key, JSON.stringify(value))
  },
  remove: (key: string): void => shelf.removeItem(PREFIX + key),
  has: (key: string): boolean => shelf.getItem(PREFIX + key) !== null,
  keys: (): string[] =>
    shelf
      .keys()
      .filter((key) => key.startsWith(PREFIX))
      .map((key) => key.slice(PREFIX.length)),
}
