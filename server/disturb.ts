/** Lets a test make answers empty, failing or slow, by a header such as "fail /user/edit". */
import { BROKEN } from './answers'

type Answer = { status: number; body: unknown }

const allowed = process.env.QUORVI_TEST === '1'

const emptied = (value: unknown): unknown => {
  if (Array.isArray(value)) return []
  if (value === null || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, emptied(member)]))
}

export async function disturbed(wish: string | undefined, path: string, call: () => Promise<Answer>): Promise<Answer> {
  const [kind, only = ''] = (allowed && wish ? wish : '').split(' ')
  if (!kind || !path.startsWith(only)) return call()
  if (kind === 'fail') return { status: 500, body: { message: BROKEN } }
  if (kind === 'slow') await new Promise((resolve) => setTimeout(resolve, 1500))
  const answer = await call()
  return kind === 'empty' && answer.status === 200 ? { status: 200, body: emptied(answer.body) } : answer
}
