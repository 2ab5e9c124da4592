import { isEmpty } from '@/utils/isEmpty'
import { lengthOf, numberOf } from '@/utils/written'

export interface Rule {
  type?: 'string' | 'array' | 'number' | 'integer'
  required?: boolean
  /** The least number if `type` is `number` or `integer`, otherwise the least length of the text or list. */
  min?: number
  validator?(value: unknown): boolean
  message?: string
  /** The rule is checked on submitting, and also on these events. */
  trigger?: Trigger | Trigger[]
  /** On a field's first rule: marks the label as required. */
  show?: boolean
}
export type Trigger = 'blur' | 'change'
export type Rules = Record<string, Rule[]>

const fits: Record<NonNullable<Rule['type']>, (value: unknown) => boolean> = {
  string: (value) => typeof value === 'string',
  array: Array.isArray,
  number: (value) => Number.isFinite(numberOf(value)),
  integer: (value) => Number.isInteger(numberOf(value)),
}

function size(value: unknown, type: Rule['type']): number {
  if (type === 'number' || type === 'integer') return numberOf(value)
  return typeof value === 'string' ? lengthOf(value) : (value as unknown[]).length
}

function passes(value: unknown, { type, required, min, validator }: Rule): boolean {
  if (isEmpty(value)) return !required && (validator?.(value) ?? true)
  return (
    (!type || fits[type](value)) && (min === undefined || !(size(value, type) < min)) && (validator?.(value) ?? true)
  )
}

export function failure(value: unknown, rules: readonly Rule[]): string | undefined {
  const broken = rules.find((rule) => !passes(value, rule))
  return broken && (broken.message ?? '请检查表单')
}

export const triggeredBy = (trigger: Trigger, rules: readonly Rule[]): Rule[] =>
  rules.filter((rule) => [rule.trigger ?? []].flat().includes(trigger))
