/** Who may read and change a project or community. */
import { projectStatus } from '../../src/model/project'
import type { Viewer } from './people'
import { isHead, isOwn, memberOf } from './agencies'
import type { Estate } from './projectTypes'

const isCreator = ({ with_user, with_mechanism }: Estate, me: Viewer) => isOwn(me, with_user, with_mechanism)

export const isInsider = (one: Estate, me: Viewer) => isCreator(one, me) || !!memberOf(me, one.with_mechanism)

export const mayRead = (one: Estate, me: Viewer) => one.status !== projectStatus.draft || isInsider(one, me)

export const mayEdit = (one: Estate, me: Viewer) => isCreator(one, me) || isHead(me, one.with_mechanism)
