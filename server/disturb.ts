/** Lets a test make answers empty, failing, slow or of another form, by a header such as "fail /user/edit". */
import { BROKEN } from './answers'

type Answer = { status: number; body: unknown }

const allowed = process.env.QUORVI_TEST === '1'

const changes: Partial<Record<string, (name: string, value: unknown) => unknown>> = {
  empty: (_, value) => (Array.isArray(value) ? [] : value),
  /** As some back ends send their values: numbers as texts, and empty texts as null. */
  texts: (_, value) => (typeof value === 'number' ? String(value) : value === '' ? null : value),
}

export async function disturbed(wish: string | undefined, path: string, call: () => Promise<Answer>): Promise<Answer> {
  const [kind, only = ''] = (allowed && wish ? wish : '').split(' ')
  if (!kind || !path.startsWith(only)) return call()
  if (kind === 'fail') return { status: 500, body: { message: BROKEN } }
  if (kind === 'slow') await new Promise((resolve) => setTimeout(resolve, 1500))
  const answer = await call()
  const change = changes[kind]
  return change && answer.status === 200
    ? { status: 200, body: JSON.parse(JSON.stringify(answer.body, change)) }
    : answer
}
