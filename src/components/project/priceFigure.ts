import type { Figure } from '@/components/detail/FigureStrip.vue'

export const priceFigure = (caption: string, price: unknown, unit: string): Figure =>
  price ? { caption, parts: [[price, unit]] } : { caption, parts: [['暂未公示']], small: true }
