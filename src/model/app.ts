import type { Id } from './answer'

export interface Constant {
  title: string
  value: string
}

export interface Version {
  id: Id
  version_no: string
  updated_at: string
  /** Release notes as rich text. */
  detailed: string
}

export interface Agreement {
  /** Rich text. */
  content: string
}
