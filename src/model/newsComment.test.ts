import { expect, it } from 'vitest'
import { countWithReplies, type NewsComment } from './newsComment'

it('counts all replies that are deleted with a comment', () => {
  const reply = (id: number, comment_parent: number) => ({ id, comment_parent })
  const list = [{ id: 1, priview: [reply(2, 1), reply(3, 2), reply(4, 1)] }, { id: 5 }] as NewsComment[]
  expect([1, 2, 4, 5].map((id) => countWithReplies(id, list))).toEqual([4, 2, 1, 1])
})
