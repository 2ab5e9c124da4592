import type { Figure } from '@/components/detail/FigureStrip.vue'

/** Makes figures for `FigureStrip` from counts by their caption. */
export const countFigures = (named: Record<string, number | undefined>): Figure[] =>
  Object.entries(named).map(([caption, count]) => ({ caption, parts: [[count ?? 0]] }))
