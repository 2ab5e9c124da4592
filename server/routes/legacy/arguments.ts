/** Translates the arguments of the older circle operations for their successors. */
import type { Bag } from '../../../src/api/endpoint'
import { refuse, type Ask } from '../../answers'
import { findClub } from '../../data/circles'
import type { Club } from '../../data/circleTypes'

export const needCircle = (ask: Ask): Club => findClub(ask.text('circle')) ?? refuse(404, '圈子不存在')

/** Renames arguments for `alias` and `forwardTo`: `{ name: 'title' }` turns `name` into `title`, and `circle` always
 *  becomes `circles_id`. All other arguments are left out, since `alias` and `forwardTo` pass them on anyway. */
export const renamedArguments =
  (names: Record<string, string>) =>
  ({ arg }: Ask): Bag =>
    Object.fromEntries(Object.entries({ circle: 'circles_id', ...names }).map(([old, name]) => [name, arg[old]]))
