/** The texts that are on their way to the server. */
import { running } from '@/composables/action'
import type { PageInstance } from '@/platform/pages'

/** By text, or by the item that it changes. */
export const sending = new Map<string, Promise<unknown>>()
/** How many were sent. */
let settled = 0
/** The open editors, and what each is writing. */
export const editors = new Map<PageInstance, () => string>()

/** An editor that is left while its text is sent asks nothing. It has the text again if that is refused. */
export function sendsFrom(page: PageInstance, work: Promise<unknown>): void {
  const own = { record: work, page, work }
  const end = () => running.delete(own)
  running.add(own)
  work.then(end, end)
}

interface Text {
  writing: string
  /** The item that it changes: that one may be edited anew meanwhile. */
  edited?: string
}

/** Sends one attempt after the other: the next one has to know what became of the last. */
export async function inTurn<T>(
  { writing, edited: text = writing }: Text,
  send: (begun: number) => Promise<T>,
  wait = () => () => {},
): Promise<T> {
  const begun = Date.now()
  const run = () => send(begun)
  const before = sending.get(text)?.finally(wait())
  const work = before ? before.then(run, run) : run()
  sending.set(text, work)
  for (const [page, written] of editors) if (written() === writing) sendsFrom(page, work)
  return work.finally(() => {
    if (sending.get(text) === work) sending.delete(text)
    settled++
  })
}

/** Reads an item for its editor. The answer may lack what has been sent meanwhile. */
export async function readSettled<T>(read: () => Promise<T>): Promise<T> {
  const before = settled
  const found = await read()
  return settled === before ? found : read()
}
