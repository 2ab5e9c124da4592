/** Translates the arguments of the older circle operations for their successors. */
import type { Bag } from '../../../src/api/endpoint'
import { refuse, type Ask } from '../../answers'
import { findClub } from '../../data/circles'
import type { Club } from '../../data/circleTypes'

export const needCircle = (ask: Ask): Club => findClub(ask.text('circle')) ?? refuse(404, '圈子不存在')

/** Renames the argument `circle` to `circles_id`, and others by `names`: `{ title: 'name' }` turns `name` into
 *  `title`. */
export const renamedArguments =
  (names: Record<string, string>) =>
  ({ arg }: Ask): Bag => ({
    circles_id: arg.circle,
    ...Object.fromEntries(Object.entries(names).map(([name, here]) => [name, arg[here]])),
  })
