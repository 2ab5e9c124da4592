// @vitest-environment happy-dom
import { createApp, defineComponent, h, nextTick, reactive, ref, shallowReactive, type App } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { mechanisminfo } from '@/api/user'
import { usePicker } from '@/composables/pickerPage'
import { openDialogs } from '@/platform/dialogs'
import PageStack from '@/platform/PageStack.vue'
import * as pages from '@/platform/pages'
import { pinia, useStore } from '@/store'
import type { FieldRecord } from './fieldRecord'
import Form from './Form.vue'
import { registry } from './registry'
import type { Rules } from './rules'

vi.mock('@/composables/pickerPage', () => ({ usePicker: vi.fn(() => vi.fn()) }))
vi.mock('@/api/user', async (load) => ({ ...(await load<object>()), mechanisminfo: vi.fn() }))

let app: App | undefined
afterEach(() => app?.unmount())

const nextTask = () => new Promise((resolve) => setTimeout(resolve))

async function show(fields: FieldRecord[], value: Record<string, unknown>, rules?: Rules) {
  const form = ref<InstanceType<typeof Form>>()
  const props = shallowReactive({ fields, value: reactive(value), rules })
  const host = document.createElement('div')
  app = createApp({ render: () => h(Form, { ...props, ref: form }) }).use(pinia)
  app.mount(host)
  await nextTask()
  return {
    props,
    model: props.value,
    host,
    texts: () => [...host.querySelectorAll('input')].map((input) => input.value),
    messages: () => [...host.querySelectorAll('.error')].map((one) => one.textContent),
    async type(at: number, text: string) {
      const input = host.querySelectorAll('input')[at]!
      input.value = text
      input.dispatchEvent(new Event('input', { bubbles: true }))
      await nextTick()
    },
    submit: (toast?: string | false) => form.value!.submit({ toast }).then(() => 'sent', String),
    async reset() {
      form.value!.reset()
      await nextTask()
    },
  }
}

const text = (name: string, more: Partial<FieldRecord> = {}): FieldRecord => ({
  type: 'text',
  name,
  label: name,
  ...more,
})

it('acts on the only field of a row when its label is tapped', async () => {
  const options = [1, 2].map((value) => ({ name: `${value}`, value }))
  const { host } = await show(
    [text('name'), { type: 'select', label: 'kind', options }, { type: 'radio', label: 'sex', option: options }],
    {},
  )
  document.body.append(host)
  const opened = vi.fn()
  host.querySelector('.picker-row')!.addEventListener('click', opened)
  const [name, kind, sex] = host.querySelectorAll<HTMLElement>('.label')
  name!.click()
  expect(document.activeElement).toBe(host.querySelector('input'))
  kind!.click()
  expect(opened).toHaveBeenCalledOnce()
  sex!.click()
  expect(host.querySelector('[aria-checked=true]')).toBeNull()
  host.remove()
})

it('writes start values into the model in their stored form', async () => {
  const options = [{ name: '南', value: 3 }]
  const { model } = await show(
    [
      { type: 'number', name: 'floor' },
      { type: 'digit', name: 'nothing' },
      { type: 'radio', name: 'kind', option: options },
      { type: 'select', name: 'side', options },
      { type: 'select', name: 'unknown', column: 2, options },
      { type: 'selectChange', name: 'tags', options },
      text('note', { value: '给定' }),
      { type: 'addContacts', name: 'people', value: [{ name: '林', phone: '', relationship: '' }] },
    ],
    { floor: 12, nothing: 0, side: 3, unknown: 9, note: '旧' },
  )
  expect(model).toEqual({
    floor: '12',
    nothing: '0',
    kind: '',
    side: '3',
    unknown: 9,
    note: '给定',
    people: [{ name: '林', phone: '', relationship: '' }],
  })
})

it('keeps each text with its field when other fields are added or removed', async () => {
  const { props, model, texts, type } = await show([text('a'), text('b'), text('c')], { a: '1', b: '2', c: '3' })
  await type(1, '二')
  props.fields = [text('b'), text('c'), text('a', { show: false })]
  await nextTick()
  expect(texts()).toEqual(['二', '3'])
  await type(0, '贰')
  expect(model).toEqual({ a: '1', b: '贰', c: '3' })
})

it('doesn’t restore a field’s start value after the user has changed it', async () => {
  const { props, model, texts, type, reset } = await show([text('a', { value: '默认' }), text('b')], { b: '1' })
  await type(0, '改过')
  model.b = '外面改的'
  await reset()
  expect(texts()).toEqual(['改过', '外面改的'])

  props.fields = [text('a', { value: '新给的' }), text('b')]
  await reset()
  expect([texts(), model.a]).toEqual([['新给的', '外面改的'], '新给的'])
})

it('shows a value set by the page without replacing the focused input', async () => {
  const options = [{ name: '南', value: 's' }]
  const { props, model, host, texts, type, submit, messages } = await show(
    [text('a', { value: '默认' }), text('b'), { type: 'select', name: 'side', options }],
    {},
    { b: [{ type: 'string', required: true, message: '请填写' }] },
  )
  const box = host.querySelector('input')
  const side = () => host.querySelector('.picker-row')!.textContent!.trim()
  await submit()
  await type(0, '打的字')
  Object.assign(model, { b: 0, side: 's' })
  await vi.waitFor(() => expect(messages()).toEqual([]), 60_000)
  expect([texts(), side(), await submit()]).toEqual([['打的字', '0'], '南', 'sent'])

  Object.assign(model, { a: '默认', side: '选项里没有' })
  await nextTask()
  expect([texts()[0], side()]).toEqual(['默认', '选项里没有'])

  props.value = reactive({ a: '载入的' })
  await nextTask()
  expect([texts(), side(), props.value.a]).toEqual([['载入的', ''], '请选择', '载入的'])
  expect(host.querySelector('input')).toBe(box)
})

it.each([
  ['提交信息有误', '提交信息有误'],
  ['first', '缺甲'],
  [false, undefined],
] as const)('shows the message that the page asks for when rules are broken: %s', async (toast, said) => {
  const rules = { b: [{ required: true, message: '缺乙' }], a: [{ required: true, message: '缺甲' }] }
  const { submit } = await show([text('a'), text('b')], {}, rules)
  openDialogs.toast = undefined
  expect(await submit(toast)).not.toBe('sent')
  expect((openDialogs.toast as { title: string } | undefined)?.title).toBe(said)
})

it('checks only visible rows, and shows a message until the value is right', async () => {
  const rule = (message: string) => [{ type: 'string' as const, required: true, message, trigger: ['blur' as const] }]
  // A long form doesn't render all rows at once. `submit` must render the missing ones before it checks the values: the
  // value of `n39` is a number, and only its rendered row converts it into the text that the rule demands.
  const many = Array.from({ length: 40 }, (_, at) => text(`n${at}`))
  const { props, host, messages, submit, type } = await show(
    [text('a'), text('hidden', { show: 0 }), ...many],
    Object.fromEntries(many.map(({ name }, at) => [name, at + 1])),
    { a: rule('请填写'), hidden: rule('看不见'), absent: rule('没有这一行'), n39: rule('数字') },
  )
  expect(messages()).toEqual([])
  expect(await submit()).toBe('请检查表单')
  expect([messages(), openDialogs.toast?.title]).toEqual([['请填写'], '请检查表单'])
  await type(0, '好')
  expect(messages()).toEqual([])
  expect(await submit()).toBe('sent')

  await type(0, '')
  host.querySelector('input')!.dispatchEvent(new Event('focusout', { bubbles: true }))
  await nextTick()
  expect(messages()).toEqual(['请填写'])
  props.rules = undefined
  expect(await submit()).toBe('sent')
})

it('can’t be submitted while a file uploads, and keeps that file after a reset', async () => {
  const report: ((name: 'pending' | 'updateChange', value: unknown) => void)[] = []
  const widget = defineComponent({
    emits: ['pending', 'updateChange'],
    setup: (_, { emit }) => (report.push(emit as (typeof report)[number]), () => h('i')),
  })
  const { model, submit, reset } = await show([{ type: 'custom', widget, name: 'cover' }, text('a')], {})

  report[0]!('pending', true)
  expect(await submit()).toBe('上传中')
  await reset()
  report[0]!('updateChange', ['key'])
  report[0]!('pending', false)
  expect([report.length, model.cover, await submit()]).toEqual([1, ['key'], 'sent'])
  await reset()
  expect(report).toHaveLength(2)
})

it('offers nothing to change in read-only fields', async () => {
  const fields = Object.keys(registry).map((type) => ({ type, name: type, label: type, readOnly: true }) as FieldRecord)
  const page = { setup: () => () => h(Form, { fields, value: {} }) }
  pages.setPageTable([{ path: 'form', meta: {}, window: {}, load: async () => page }])
  const host = document.createElement('div')
  app = createApp(PageStack).use(pinia)
  app.mount(host)
  await (pages.push as (target: string) => Promise<boolean>)('form')
  await vi.waitFor(() => expect(host.querySelector('.sides')).toBeTruthy(), 60_000)
  expect([...host.querySelectorAll('.form button:not([disabled])')].map((button) => button.outerHTML)).toEqual([])
})

it('takes the agents from the picker page, and separates contacts when one is removed', async () => {
  const member = (id: number, avatar = 'face.png') => ({
    id,
    uuid: `m${id}`,
    role: 'C',
    XM: '',
    user: { id, avatar, nickname: `N${id}` },
  })
  vi.mocked(mechanisminfo).mockResolvedValue({ all_user: [member(1), member(2, ''), member(3), member(4)] } as never)
  useStore().setUser({ userinfo: { id: 1, mechanism: { mechanism_uuid: 'agency' } } } as never)
  const person = (name: string) => ({ name, phone: '', relationship: '' })
  const { model, host, texts } = await show(
    [
      { type: 'addAgent', name: 'agents' },
      { type: 'addContacts', name: 'people' },
    ],
    { agents: ['m3', 'm1', 'm2'], people: [person('甲'), person('乙')] },
  )
  const names = () => [...host.querySelectorAll('.member b')].map((one) => one.textContent)
  await expect.poll(names).toEqual(['N3', 'N1'])
  host.querySelector<HTMLElement>('.agents header button')!.click()
  vi.mocked(usePicker).mock.lastCall![1](['m4', 'm1', 'm2'])
  expect(model.agents).toEqual(['m4', 'm1', 'm2'])
  await expect.poll(names).toEqual(['N4', 'N1'])

  host.querySelector<HTMLElement>('[aria-label=删除联系人]')!.click()
  await nextTick()
  expect([texts().filter(Boolean), model.people]).toEqual([['乙'], [person('乙')]])
})

it('stores what is chosen in each kind of field', async () => {
  const options = ['东', '南', '西'].map((name, at) => ({ name, value: at + 1 }))
  const areas = ['思明', '湖里'].map((name, at) => ({ name, value: `a${at}`, children: options }))
  const { model, host, type } = await show(
    [
      { type: 'radio', name: 'side', option: options },
      { type: 'checkbox', name: 'lit', option: options },
      { type: 'select', name: 'place', label: 'place', options: areas, column: 2, selectValue: 1, sign: '-' },
      { type: 'selectChange', name: 'tags', label: 'tags', options },
      { type: 'date', name: 'day', label: 'day', value: '2026-05-17' },
      { type: 'addContacts', name: 'people', label: '添加' },
    ],
    {},
  )
  const tap = async (selector: string, ...names: string[]) => {
    for (const name of names) {
      const matches = [...host.querySelectorAll<HTMLElement>(selector)]
      matches.findLast((one) => one.textContent!.includes(name))!.click()
      await nextTask()
    }
  }
  const field = (label: string) => tap('.form-row .label', `${label}:`)
  await tap('[role=radio]', '南')
  await tap('[role=checkbox]', '东', '西', '南', '东')
  await field('place')
  await tap('.van-picker-column__item', '湖里', '南')
  await tap('.van-picker__confirm', '确定')
  await field('tags')
  await tap('.chips button', '西', '南', '东', '南')
  await tap('.confirm', '确定')
  await field('day')
  await tap('.van-picker-column__item', '2027年', '11月', '23日')
  await tap('.van-picker__confirm', '确定')
  await tap('.add', '添加')
  for (const [at, text] of ['林安', '13912345678'].entries()) await type(at, text)
  expect(model).toEqual({
    side: 2,
    lit: [3, 2],
    place: 'a1-2',
    tags: [1, 3],
    day: '2027-11-23',
    people: [{ name: '林安', phone: '13912345678', relationship: '' }],
  })
})
