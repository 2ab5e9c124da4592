/** The server's lists as chart data. */
import type { Titled } from '@/model/creator'

type Counted = Titled<{ sum: number }>

/** A line chart with a point for each day, labelled without the year. */
export const trendOf = <Field extends string>(
  points: Titled<Record<NoInfer<Field>, number>>[],
  lines: Record<Field, string>,
) => ({
  categories: points.map(({ title }) => title.slice(5)),
  series: (Object.keys(lines) as Field[]).map((field) => ({
    name: lines[field],
    data: points.map((point) => point[field]),
  })),
})

export const barsOf = (entries: Counted[], name: string) => ({
  categories: entries.map(({ title }) => title),
  series: [{ name, data: entries.map(({ sum }) => sum) }],
})

export const sharesOf = (entries: Counted[]) => ({
  series: [{ data: entries.map(({ title, sum }) => ({ name: title, value: sum })) }],
})
