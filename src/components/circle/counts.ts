import type { Figure } from '@/components/detail/FigureStrip.vue'

/** Counts by their caption, for a strip of figures. */
export const counts = (named: Record<string, number | undefined>): Figure[] =>
  Object.entries(named).map(([caption, count]) => ({ caption, parts: [[count ?? 0]] }))
