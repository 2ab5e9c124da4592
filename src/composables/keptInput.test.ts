// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, reactive, ref } from 'vue'
import type { Session } from '@/model/user'
import { useStore } from '@/store'
import { endSession } from '@/store/logInOut'
import type { PageInstance } from '@/platform/pages'
import { pause } from '@/utils/pause'
import { runningActions } from './action'
import { holdInput, useKeptChanges, useKeptInput } from './keptInput'

// The form runs without a component.
vi.mock('vue', async (original) => ({ ...(await original<typeof import('vue')>()), onMounted() {} }))
const page = vi.hoisted(
  () =>
    ({
      route: 'form',
      rawQuery: '',
      finished: { value: false },
      refilled: { value: false },
      views: new Map(),
      lastViews: {},
    }) as PageInstance,
)
const unopenedPages = vi.hoisted((): { views: Record<string, unknown> }[] => [])
vi.mock('@/platform/pages', () => ({
  usePage: () => page,
  openPages: () => [page],
  unopenedPages,
  onReady() {},
  onBackPress: (press: typeof back) => void (back = press),
}))
let typedLetters = 0
vi.mock('@/platform/typed', async (original) => ({
  ...(await original<typeof import('@/platform/typed')>()),
  typedLetters: () => typedLetters,
}))
vi.mock('@/platform/dialogs', async (original) => ({
  ...(await original<typeof import('@/platform/dialogs')>()),
  modal: () => new Promise(() => {}),
}))
let back: (from: 'bar') => boolean | void

const actAs = (id: number, uuid?: string) => useStore().setUser({ userinfo: { id, mechanism: { uuid } } } as Session)

/** Opens a page and leaves it by a reload, which doesn't close the page. `meanwhile` runs before the reload. */
function untilReload<T>(open: () => T, meanwhile = () => {}): T {
  const scope = effectScope()
  const shown = scope.run(open)!
  meanwhile()
  dispatchEvent(new Event('pagehide'))
  const stored = Object.entries(sessionStorage)
  scope.stop()
  for (const [key, value] of stored) sessionStorage.setItem(key, value)
  return shown
}

/** Opens the form and types. Returns what the form showed at first. */
const visit = (typed: object, { name = '', account = '', sent = false } = {}, meanwhile?: () => void) =>
  untilReload(() => {
    const form = reactive({ name, account })
    useKeptInput('form', form, { secret: ['account'], sent: () => sent })
    const shown = { ...form }
    Object.assign(form, typed)
    return shown
  }, meanwhile)

beforeEach(() => {
  sessionStorage.clear()
  localStorage.clear()
  actAs(1)
})

it('restores typed input, but never stores secret fields', () => {
  visit({ name: '方晴', account: '6222021001' })
  expect(Object.values(sessionStorage).join()).not.toContain('6222021001')
  expect(visit({})).toEqual({ name: '方晴', account: '' })
  expect(visit({}).name).toBe('方晴')
})

it('asks again for a changed secret, but keeps an unchanged one', () => {
  const account = '6222021001'
  visit({ name: '方晴' }, { account })
  expect(visit({ account: '6222029999' }, { account })).toEqual({ name: '方晴', account })
  expect(visit({}, { account })).toEqual({ name: '方晴', account: '' })
})

it.each([
  ['another user', () => actAs(2)],
  ['another identity', () => actAs(1, 'agency')],
  ['a logout', () => (endSession(), actAs(1))],
  ['a form that was sent', () => visit({}, { sent: true })],
])('brings nothing back after %s', (_, change) => {
  visit({ name: '方晴' })
  change()
  expect(visit({}).name).toBe('')
})

it('restores input that was kept with "保留" in another tab, but not after a logout', () => {
  const read = () => '半句'
  const hold = (outlasts = false) => holdInput('text', read, { outlasts: () => outlasts })
  const inAnotherTab = (outlasts = false) => (sessionStorage.clear(), hold(outlasts))
  hold().leave()
  expect(inAnotherTab().kept).toBeUndefined()
  hold().leave(true)
  const other = inAnotherTab(true)
  expect([other.kept, inAnotherTab().kept]).toEqual(['半句', undefined])
  // The user may close that tab, too.
  const waiting = () => Object.values(localStorage).join().includes('半句')
  const before = waiting()
  dispatchEvent(new Event('pagehide'))
  expect([before, waiting()]).toEqual([false, true])
  other.drop()
  expect(waiting()).toBe(false)
  hold().leave(true)
  endSession()
  actAs(1)
  expect(hold().kept).toBeUndefined()
})

/** Opens a form, fills it in and goes back. Returns whether the app asks if the input should be kept. */
function asksAfter(typed: object, open: () => object, letters = 100): boolean | void {
  Object.assign(page, { body: { closest: () => ({ getAttribute: () => '1' }) } })
  const scope = effectScope()
  scope.run(() => Object.assign(open(), typed))
  typedLetters += letters
  const asks = back('bar')
  scope.stop()
  Object.assign(page, { body: undefined })
  return asks
}

it.each([
  ['nothing', {}, false],
  ['a few letters', { name: '方' }, false],
  ['emptied lists and fields', { name: '', tags: [], floor: null, phone: undefined }, false],
  ['a name and a phone number', { name: '方晴', phone: '13800000001' }, true],
  ['three short fields', { name: '江景', floor: '9', area: '89' }, false],
  ['four short fields', { name: '江景', floor: '9', area: '89', tags: ['近地铁'] }, true],
  ['a phone number', { phone: '13800000001' }, false],
  ['two letters in different fields', { name: '方', area: '8' }, false],
  ['two letters that also become a tag', { name: '江景', tags: ['江景'] }, false],
  ['one sentence', { name: '四十五天把旧房变成新家' }, true],
])('asks on going back only if much was entered: %s', (_, typed, asks) => {
  const form = reactive({ name: '', phone: '', floor: '', area: '', tags: [] })
  expect(asksAfter(typed, () => (useKeptInput('form', form), form))).toBe(asks)
})

it('asks about a viewing of two chosen homes, but not about three small choices', () => {
  const viewing = reactive({ date: '', place: '', homes: [] as object[] })
  const chosen = { date: '2026-12-30 10:00', place: '湖滨里售楼处', homes: [{ id: 1 }, { id: 2 }] }
  expect(asksAfter(chosen, () => (useKeptInput('viewing', viewing), viewing), 0)).toBe(true)
  const contact = reactive({ name: '', phone: '', gender: '' })
  const fromPhone = { name: '方晴', phone: '13800000001', gender: '女' }
  expect(asksAfter(fromPhone, () => (useKeptInput('contact', contact), contact), 0)).toBe(false)
})

it.each([
  ['a date', { date: '2026-12-30 10:00' }, false],
  ['one letter', { note: '早' }, false],
  ['a date and a home', { date: '2026-12-30 10:00', homes: [{ id: 1 }] }, true],
  ['a word', { note: '带伞' }, true],
])('asks sooner if the input matters: %s', (_, chosen, asks) => {
  const viewing = reactive({ date: '', note: '', homes: [] as object[] })
  const open = () => (useKeptInput('viewing', viewing, { matters: true }), viewing)
  expect(asksAfter(chosen, open, 'note' in chosen ? 9 : 0)).toBe(asks)
})

it('asks for typed letters and a whole album, but not for three photos or the letters of a chosen address', () => {
  const form = reactive({ estate: undefined as object | undefined, note: '', photos: ['/upload/cover.jpg'] })
  const open = () => (useKeptInput('form', form), form)
  const estate = { id: 3, name: '湖滨里', address: '湖滨南路128号', city: '福建省-厦门市-思明区' }
  expect(asksAfter({ estate, note: '买' }, open, 1)).toBe(false)
  const withPhotos = (count: number) => ({
    estate: undefined,
    note: '',
    photos: Array.from({ length: count }, (_, at) => `/upload/${count}-${at}.jpg`),
  })
  expect(asksAfter(withPhotos(3), open, 0)).toBe(false)
  expect(asksAfter(withPhotos(12), open, 0)).toBe(true)
})

it('asks after a sentence in a stored record, but not after two digits', () => {
  const open = () => useKeptChanges('record')(reactive({ id: 7, note: '近地铁', deposit: 13200, rooms: [{ id: 1 }] }))
  expect(asksAfter({ deposit: '1320012' }, open)).toBe(false)
  expect(asksAfter({ rooms: [{ id: 1, nickname: '主卧' }] }, open)).toBe(false)
  expect(asksAfter({ note: '近地铁，客户下周六想再来看一次' }, open)).toBe(true)
})

it('starts a second form in the same place without the input of the open one', () => {
  const hold = () => holdInput('half', () => '半句')
  hold().leave()
  expect([hold().kept, hold().kept]).toEqual(['半句', undefined])
})

it('starts empty if the stored input is unreadable', () => {
  const hold = () => holdInput('other', () => '半句')
  hold().leave()
  for (const key of Object.keys(sessionStorage)) sessionStorage.setItem(key, '{')
  expect(hold().kept).toBeUndefined()
})

it('keeps the input of a page below the reloaded one until that page is shown again', () => {
  visit({ name: '方晴' })
  const lastViews = Object.fromEntries([...page.views].map(([name, read]) => [name, read()]))
  unopenedPages.push({ views: lastViews })
  page.views.clear()
  // A new page with the same address has an input of its own.
  expect(visit({ name: '林墨' }).name).toBe('')
  unopenedPages.pop()
  page.views.clear()
  Object.assign(page, { lastViews })
  expect(visit({}).name).toBe('方晴')
  Object.assign(page, { lastViews: {} })
})

it('keeps input for the agency for which it was typed, even after a switch to the private person', () => {
  actAs(1, 'agency')
  visit({ name: '方晴' }, {}, () => actAs(1))
  expect(visit({}).name).toBe('')
  actAs(1, 'agency')
  expect(visit({}).name).toBe('方晴')
})

it('shows a record’s new values if the earlier form was left unchanged', () => {
  visit({}, { name: '旧名' })
  expect(visit({}, { name: '新名' }).name).toBe('新名')
})

it('restores only the changed fields, and shows the record’s current values in all others', () => {
  const edit = (stored: { name: string; floors: number; homes: number }, change: object = {}) =>
    untilReload(() => {
      const form = reactive(stored)
      useKeptInput('edit', form)
      return { ...Object.assign(form, change) }
    })
  // A number field returns text once it has been checked.
  edit({ name: '旧名', floors: 18, homes: 4 }, { floors: 20, homes: '4' })
  expect(edit({ name: '新名', floors: 18, homes: 6 })).toEqual({ name: '新名', floors: 20, homes: 6 })
})

it('keeps only the changes to a stored record, even if a reload comes before the record', () => {
  untilReload(() => (useKeptChanges('edit')({ name: '旧名', floors: 18 }).floors = 20))
  expect(Object.values(sessionStorage).join()).not.toContain('旧名')
  untilReload(() => useKeptChanges('edit'))
  const shown = untilReload(() => useKeptChanges('edit')({ name: '新名', floors: 18 }))
  expect(shown).toEqual({ name: '新名', floors: 20 })
})

it.each([
  ['comes back when it was refused', '', '方晴'],
  ['is gone when the form closes its page while it sends', 'sending', ''],
  ['is gone when the form closes its page after it has sent', 'sent', ''],
])('input that was left while it was being sent %s', async (_, closes, shown) => {
  const finished = ref(false)
  Object.assign(page, { finished })
  let answer = () => {}
  const answered = new Promise<void>((resolve) => (answer = resolve))
  const work = answered.then(() => void (finished.value = closes === 'sending'))
  const sending = { record: {}, page, work }
  runningActions.add(sending)
  const scope = effectScope()
  scope.run(() => {
    const form = reactive({ name: '' })
    useKeptInput('form', form)
    form.name = '方晴'
  })
  scope.stop()
  runningActions.delete(sending)
  await pause(5)
  visit({ name: '林墨' })
  answer()
  await work
  if (closes === 'sent') finished.value = true
  await pause()
  // In all three cases the form keeps what was typed since, in place of the sent input.
  expect(visit({}).name).toBe('林墨')
  visit({}, { sent: true })
  expect(visit({}).name).toBe(shown)
})
