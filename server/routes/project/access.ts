/*
 * Finds a project for a request and refuses with 404 if it is unknown or the user may not read it,
 * so both cases look alike.
 */
import { refuse } from '../../answers'
import { findEstate } from '../../data/projects'
import { mayEdit, mayRead } from '../../data/projectRights'
import type { Estate } from '../../data/projectTypes'
import type { User } from '../../data/people'

export function needEstate({ me }: { me?: User }, key: unknown): Estate {
  const one = findEstate(key)
  return one && mayRead(one, me) ? one : refuse(404, '楼盘数据有误')
}

export function editableEstate(ask: { user(): User }, key: unknown): Estate {
  const me = ask.user()
  // Reading is checked before editing, so 403 reaches only users who may see the project.
  const one = needEstate({ me }, key)
  return mayEdit(one, me) ? one : refuse(403, '您无权限操作')
}
