/** The only file that uses the chart library. It is loaded with the first chart. */
import { BarChart, LineChart, PieChart } from 'echarts/charts'
import { DataZoomComponent, GridComponent, TooltipComponent } from 'echarts/components'
import { init, use, type EChartsCoreOption } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { categoriesOf, figureOf, isRound, seriesColour, slicesOf, token } from './chartData'
import type { ChartData, ChartType } from './chartData'

use([BarChart, LineChart, PieChart, DataZoomComponent, GridComponent, TooltipComponent, SVGRenderer])

export interface Look {
  type: ChartType
  inView?: number
  smooth?: boolean
}

const tooltip = () => ({
  confine: true,
  borderWidth: 0,
  extraCssText: 'border-radius: var(--q-r-8); box-shadow: var(--q-shadow-float)',
  textStyle: { fontSize: 12, color: token('ink-2') },
})

function round(data: ChartData, { type }: Look): EChartsCoreOption {
  const ring = type === 'ring'
  const slices = slicesOf(data).map(({ name, value, labelShow = true }, at) => ({
    name,
    value,
    itemStyle: { color: seriesColour(at) },
    label: { show: !ring && labelShow && value > 0 },
  }))
  return {
    tooltip: { ...tooltip(), show: !ring },
    series: {
      type: 'pie',
      name: data.series?.[0]?.name,
      radius: ring ? ['58%', '90%'] : '90%',
      data: slices,
      stillShowZeroSum: false,
      percentPrecision: 0,
      minShowLabelAngle: 24,
      label: { position: 'inside', formatter: '{d}%', fontSize: 11 },
      itemStyle: { borderColor: token('surface'), borderWidth: ring ? 2 : 0 },
      emptyCircleStyle: { color: token('fill') },
      emphasis: { scaleSize: 4 },
    },
  }
}

/** The scrolling of a chart with more than `inView` categories. At first the last categories are in view. */
function scrolling(count: number, inView: number) {
  const range = { startValue: count - inView, endValue: count - 1, zoomLock: true, filterMode: 'none', throttle: 40 }
  return [
    { ...range, type: 'inside', zoomOnMouseWheel: false, preventDefaultMouseMove: false },
    {
      ...range,
      type: 'slider',
      height: 4,
      bottom: 6,
      handleSize: 0,
      brushSelect: false,
      showDetail: false,
      showDataShadow: false,
      borderColor: 'transparent',
      backgroundColor: token('fill'),
      fillerColor: token('line-2'),
    },
  ]
}

const short = (figure: number) => (Math.abs(figure) >= 10000 ? `${figure / 10000}万` : String(figure))

function onAxes(data: ChartData, { type, inView = Infinity, smooth }: Look): EChartsCoreOption {
  const categories = categoriesOf(data)
  const lying = type === 'bar'
  const scrolls = !lying && categories.length > inView
  const axisLabel = { color: token('ink-3'), fontSize: 11, hideOverlap: true }
  const names = {
    type: 'category',
    data: categories,
    inverse: lying,
    axisLabel: { ...axisLabel, interval: Math.min(categories.length, inView) <= 6 ? 0 : 'auto' },
    axisTick: { show: false },
    axisLine: { lineStyle: { color: token('line-2') } },
  }
  const values = (data.series ?? []).flatMap((one) => one.data ?? []).flatMap((point) => figureOf(point) ?? [])
  const figures = {
    type: 'value',
    splitNumber: 4,
    // `scale` lets the axis start above 0. Otherwise the line of similar values, such as prices, would look flat.
    scale: type === 'line' && Math.min(...values) > Math.max(...values) / 2,
    // Numbers of fans, for example, have no fractions on their axis.
    minInterval: values.every(Number.isInteger) ? 1 : 0,
    axisLabel: { ...axisLabel, formatter: short },
    splitLine: { show: !lying, lineStyle: { color: token('line-2'), type: [2, 2] } },
  }
  const shape =
    type === 'line'
      ? { type: 'line', smooth, showSymbol: categories.length === 1, symbolSize: 7, lineStyle: { width: 2 } }
      : { type: 'bar', barMaxWidth: lying ? 16 : 24, itemStyle: { borderRadius: lying ? [0, 4, 4, 0] : [4, 4, 0, 0] } }
  return {
    grid: { top: 12, right: 8, bottom: scrolls ? 16 : 0, left: 0, outerBoundsMode: 'same' },
    tooltip: { ...tooltip(), trigger: 'axis' },
    xAxis: lying ? figures : names,
    yAxis: lying ? names : figures,
    dataZoom: scrolls ? scrolling(categories.length, inView) : [],
    series: (data.series ?? []).map((one, at) => ({
      ...shape,
      name: one.name,
      color: seriesColour(at),
      data: (one.data ?? []).map(figureOf),
    })),
  }
}

export function startDrawing(box: HTMLElement, touched: (at: number) => void) {
  const chart = init(box, undefined, { renderer: 'svg' })
  chart.on('mouseover', ({ dataIndex }) => touched(dataIndex))
  // After a drag the finger lies over another category, so the tooltip is closed.
  chart.on('datazoom', () => chart.dispatchAction({ type: 'updateAxisPointer', currTrigger: 'leave' }))
  return {
    draw(data: ChartData, look: Look) {
      // Lines with another number of points would tangle on their way to the new ones.
      const common = { animationDuration: 300, animationDurationUpdate: 0, textStyle: { fontFamily: token('font') } }
      chart.setOption({ ...common, ...(isRound(look.type) ? round : onAxes)(data, look) }, { notMerge: true })
    },
    emphasise(dataIndex: number) {
      chart.dispatchAction({ type: 'downplay' })
      chart.dispatchAction({ type: 'highlight', seriesIndex: 0, dataIndex })
    },
    resize: () => chart.resize(),
    dispose: () => chart.dispose(),
  }
}

export type Drawing = ReturnType<typeof startDrawing>
