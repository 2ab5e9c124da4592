// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, reactive, ref, type EffectScope } from 'vue'
import type { Session } from '@/model/user'
import { useStore } from '@/store'
import { endSession } from '@/store/logInOut'
import type { PageInstance } from '@/platform/pages'
import { pause } from '@/utils/pause'
import { runningActions } from './action'
import { holdInput, useKeptChanges, useKeptInput } from './keptInput'
import { useTabRecord } from './tabRecords'

// The form runs without a component.
vi.mock('vue', async (original) => ({ ...(await original<typeof import('vue')>()), onMounted() {} }))
const page = vi.hoisted(
  () =>
    ({
      route: 'form',
      rawQuery: '',
      finished: { value: false },
      earlier: { value: undefined },
      views: new Map(),
      lastViews: {},
    }) as PageInstance,
)
const stack = vi.hoisted(() => [page])
const unopenedPages = vi.hoisted((): { views: Record<string, unknown> }[] => [])
vi.mock('@/platform/pages', () => ({
  usePage: () => page,
  openPages: () => stack,
  unopenedPages,
  onReady() {},
  onBackPress() {},
}))

/** The next form then opens on a new page. */
const closePage = () => page.views.clear()
function actAs(id: number, uuid?: string) {
  useStore().setUser({ userinfo: { id, mechanism: { uuid } } } as Session)
  closePage()
}

const storedTexts = () => [sessionStorage, localStorage].flatMap((storage) => Object.values(storage)).join()

/** Opens a page and simulates a reload. Unlike a real reload, `scope.stop()` runs the page's cleanup, which deletes
 *  stored input. So this function puts the input back. */
function untilReload<T>(open: () => T, meanwhile = () => {}): T {
  const scope = effectScope()
  const shown = scope.run(open)!
  meanwhile()
  dispatchEvent(new Event('pagehide'))
  const stored = [sessionStorage, localStorage].map((storage) => [storage, Object.entries(storage)] as const)
  scope.stop()
  for (const [storage, entries] of stored) for (const [key, value] of entries) storage.setItem(key, value)
  return shown
}

/** Opens the form, types and reloads. Returns what the form showed before the typing. */
const visit = (typed: object, { name = '', account = '', sent = false } = {}, meanwhile?: () => void) =>
  untilReload(() => {
    const form = reactive({ name, account })
    useKeptInput('form', form, { secret: ['account'], sent: () => sent })
    const shown = { ...form }
    Object.assign(form, typed)
    return shown
  }, meanwhile)

/** Lets the forms take a change of their fields for the user's typing. */
const type = (touched = true) =>
  Object.assign(page, { body: { closest: () => ({ getAttribute: () => (touched ? '1' : null) }) } })

beforeEach(() => {
  type()
  sessionStorage.clear()
  localStorage.clear()
  actAs(1)
})

it('restores typed input, but never stores secret fields', () => {
  visit({ name: '方晴', account: '6222021001' })
  expect(storedTexts()).toContain('方晴')
  expect(storedTexts()).not.toContain('6222021001')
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

it('restores input that was left in another tab, but not after a logout', () => {
  const read = () => '半句'
  const hold = () => holdInput('text', read)
  const inAnotherTab = () => (sessionStorage.clear(), hold())
  hold().leave()
  expect(inAnotherTab().kept).toBeUndefined()
  hold().leave(true)
  const other = inAnotherTab()
  expect([other.kept, inAnotherTab().kept]).toEqual(['半句', undefined])
  // That tab may crash, too.
  const waiting = () => Object.values(localStorage).join().includes('半句')
  expect(waiting()).toBe(true)
  other.drop()
  expect(waiting()).toBe(false)
  hold().leave(true)
  endSession()
  actAs(1)
  expect(hold().kept).toBeUndefined()
})

interface Note {
  note: string
}
/** Opens a form, fills it in, goes back and opens it again. Returns the note that the form then shows, and whether the
 *  earlier input was "filled" in or only "offered". */
function nextVisit(open: () => Note, { note = '', touched = true, finished = false } = {}) {
  const leave = (scope: EffectScope) => (stack.pop(), scope.stop(), stack.push(page))
  const scope = effectScope()
  scope.run(() => Object.assign(open(), note && { note }))
  type(touched)
  Object.assign(page, { finished: { value: finished } })
  leave(scope)
  Object.assign(page, { finished: { value: false }, earlier: { value: undefined } })
  page.views.clear()
  const next = effectScope()
  const shown = next.run(open)!.note
  leave(next)
  return [shown, page.earlier.value]
}
const newNote = () => {
  const form = reactive({ note: '' })
  useKeptInput('note', form)
  return form
}
const storedNote = () => useKeptChanges<Note>('stored note')(reactive({ note: '近地铁' }))

/** Does what a tap on "恢复" (`fills`) or "撤销" does: builds the page's content anew. */
function buildAnew<T>(old: EffectScope, open: () => T, fills: boolean) {
  Object.assign(page, { fills, earlier: { value: undefined } })
  old.stop()
  const scope = effectScope()
  return [scope, scope.run(open)!] as const
}
function close(scope: EffectScope) {
  stack.pop()
  scope.stop()
  stack.push(page)
  Object.assign(page, { fills: undefined, earlier: { value: undefined } })
  page.views.clear()
}

it('swaps everything on the page with the input of the earlier visit, as often as the user likes', () => {
  const open = () => {
    const [name, floors] = [ref(''), ref('')]
    useKeptInput('name', name)
    useKeptInput('floors', floors)
    return [name, floors] as const
  }
  const first = effectScope()
  first.run(open)![0].value = '甲'
  close(first)
  const second = effectScope()
  expect(second.run(open)!.map(({ value }) => value)).toEqual(['甲', ''])
  let [scope, [name, floors]] = buildAnew(second, open, false)
  expect([name.value, floors.value]).toEqual(['', ''])
  Object.assign(name, { value: '乙' })
  Object.assign(floors, { value: '22' })
  for (const [fills, shown] of [
    [true, ['甲', '']],
    [false, ['乙', '22']],
    [true, ['甲', '']],
  ] as const) {
    ;[scope, [name, floors]] = buildAnew(scope, open, fills)
    expect([name.value, floors.value]).toEqual(shown)
  }
  close(scope)
})

it.each([
  ['keeps a single word', { note: '带伞' }, ['带伞', 'filled']],
  ['keeps nothing of an untouched form', { note: '自动填入', touched: false }, ['', undefined]],
  ['keeps nothing that was typed and deleted again', {}, ['', undefined]],
  ['keeps nothing that was sent', { note: '带伞', finished: true }, ['', undefined]],
])('on going back %s', (_, typed, shown) => {
  expect(nextVisit(newNote, typed)).toEqual(shown)
})

it('leaves a stored record as it was on going back, and offers the changes at each next visit', () => {
  const offered = () => {
    const visit = effectScope()
    visit.run(storedNote)
    const [again, { note }] = buildAnew(visit, storedNote, true)
    close(again)
    return note
  }
  expect(nextVisit(storedNote, { note: '近公园' })).toEqual(['近地铁', 'offered'])
  expect(offered()).toBe('近公园')
  expect(nextVisit(storedNote, { note: '近' })).toEqual(['近地铁', 'offered'])
  expect(offered()).toBe('近')
})

it('fills in a login’s phone number without saying so', () => {
  const open = () => {
    const note = ref('')
    useTabRecord('phone', note)
    return reactive({ note })
  }
  expect(nextVisit(open, { note: '13800000001' })).toEqual(['13800000001', undefined])
})

it('starts a second form in the same place without the input of the open one', () => {
  const hold = () => holdInput('half', () => '半句')
  hold().leave(true)
  expect([hold().kept, hold().kept]).toEqual(['半句', undefined])
})

it('starts empty if the stored input is unreadable', () => {
  const hold = () => holdInput('other', () => '半句')
  hold().leave(true)
  for (const key of Object.keys(localStorage)) localStorage.setItem(key, '{')
  expect(hold().kept).toBeUndefined()
})

it('keeps the input of a page below the reloaded one until that page is shown again', () => {
  visit({ name: '方晴' })
  const lastViews = Object.fromEntries([...page.views].map(([name, read]) => [name, read()]))
  unopenedPages.push({ views: lastViews })
  page.views.clear()
  // Another page with the same address doesn't get this input.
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
  expect(storedTexts()).not.toContain('旧名')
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
  closePage()
  runningActions.delete(sending)
  await pause(5)
  visit({ name: '林墨' })
  answer()
  await work
  if (closes === 'sent') finished.value = true
  await pause()
  // In all three cases the form first shows what was typed since.
  expect(visit({}).name).toBe('林墨')
  visit({}, { sent: true })
  closePage()
  expect(visit({}).name).toBe(shown)
})
