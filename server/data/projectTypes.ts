/** The types of the records about communities and projects, and where their ids come from. */
import type { Building, Facility, HouseType, Project } from '../../src/model/project'
import { sequence } from './seed'

export interface Estate extends Project {
  id: number
  uuid: string
  /** True for a new-home project, false for a community. */
  fresh: boolean
  with_user: number
  with_mechanism: number
  house_type: HouseType[]
  building: Building[]
  matching: Facility[]
  /** The users who advise buyers. */
  advisers: { id: number; user: number }[]
  created_at: string
}

export interface AskedQuestion {
  id: number
  project: number
  by: number
  content: string
  created_at: string
  replies: { id: number; by: number; content: string; created_at: string }[]
}

/** A comment on the project or listing whose uuid is `on`. */
export interface EstateComment {
  id: number
  on: string
  by: number
  content: string
  created_at: string
  likes: number
  pinned?: boolean
  parent?: number
}

export const nextEstateId = sequence(61_001)
export const nextPartId = sequence(63_001)
export const nextQuestionId = sequence(68_001)
export const nextCommentId = sequence(69_001)
