/** Communities and new-home projects, the questions about them, and the comments on them and on listings. */
import type { Project } from '../../src/model/project'
import type { Viewer } from './people'
import { Marks } from './reactions'
import { blocks } from './relations'
import { withReplies } from './replies'
import { dropFrom, find, stamp, uuidOf } from './seed'
import { nextEstateId, type AskedQuestion, type Estate, type EstateComment } from './projectTypes'
import { sampleComments, sampleEstates, sampleQuestions } from '../samples/projectSamples'

/** Sample communities, then sample projects. New ones are added at the start. */
export const estates: Estate[] = [...sampleEstates]
/** The latest of each project first. */
export const questions: AskedQuestion[] = [...sampleQuestions]
/** The latest of each project or listing first. */
export const estateComments: EstateComment[] = [...sampleComments]

export const estateLikes = new Marks()
export const estateCollections = new Marks()

export const adviserLikes = new Marks()
export const estateCommentLikes = new Marks()
export const activityEntries = new Marks()

export function addEstate(values: Partial<Project> & Pick<Project, 'LPMC'>, by: number, agency: number): Estate {
  const id = nextEstateId()
  const added: Estate = {
    house_type: [],
    building: [],
    matching: [],
    ...values,
    id,
    uuid: uuidOf('project', id),
    fresh: false,
    advisers: [],
    with_user: by,
    with_mechanism: agency,
    created_at: stamp(),
  }
  estates.unshift(added)
  return added
}

export const findEstate = (key: unknown) => find(estates, key)
export const placeText = ({ LPMC, LPBC, SSCQ, SSSQ, LPDZ }: Partial<Estate> = {}) =>
  [LPMC, LPBC, SSCQ, SSSQ, LPDZ].join(' ')

export function removeEstateComments(rows: EstateComment[]): void {
  const gone = withReplies(rows, estateComments)
  dropFrom(estateComments, (other) => gone.has(other))
}

export const estateCommentsOn = (uuid: string, me: Viewer) =>
  estateComments
    .filter(({ on, by }) => on === uuid && !blocks.has(me, by))
    .sort((a, b) => Number(!!b.pinned) - Number(!!a.pinned))
