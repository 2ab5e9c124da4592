/** The estimated value of a home. */
import type { Id } from './answer'
import type { Project } from './project'

export interface Valuation {
  projectInfo: Pick<Project, 'LPMC'>
  area_price_array: { price: number; lastPrice: number; lastAveragePrice: number; total_num: number }
  /** One price for each month. */
  year_data: number[]
}

export interface PastValuation {
  id: Id
  project: Pick<Project, 'LPMC'>
  room_num: Id
  area: Id
  average_price: number
  created_at: string
}
