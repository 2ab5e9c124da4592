/** Uploads against the real local back end. */
import type { AddressInfo, Server } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { listen } from '../../server/app'
import { people } from '../../server/data/people'
import { issueCredential, startSession } from '../../server/sessions'
import { openDialogs } from '@/platform/dialogs'
import { localPath } from '@/platform/localFiles'
import { storage } from '@/platform/storage'
import { postFile } from '@/platform/upload'
import { settings } from '@/settings'
import { useStore } from '@/store'
import { setUpClient } from './client'
import { uploadFile } from './upload'

/** Replaces `XMLHttpRequest`, which Node lacks. */
class Sender {
  upload = { onprogress: (_: { loaded: number; total: number }) => {} }
  onload = () => {}
  status = 0
  responseText = ''
  static sent = 0
  /** Runs while the file is on its way. A text that it returns becomes the answer. */
  static onWay?: () => string | void
  private url = ''
  private headers: Record<string, string> = {}
  open(_: string, url: string) {
    this.url = url
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  async send(body: FormData) {
    Sender.sent++
    for (const loaded of [0, 5, 5, 9]) this.upload.onprogress({ loaded, total: 9 })
    const page = Sender.onWay?.()
    const answer = page ? new Response(page) : await fetch(this.url, { method: 'POST', headers: this.headers, body })
    this.status = answer.status
    this.responseText = await answer.text()
    this.onload()
  }
}

let server: Server
let host = ''
const me = people[0]!

beforeAll(async () => {
  server = await listen(0)
  host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  vi.stubGlobal('XMLHttpRequest', Sender)
  vi.stubGlobal('location', new URL(host))
  Object.assign(settings, { apiHost: host, webHost: host, storeEndpoint: host })
  setUpClient()
})
afterAll(() => server.close())
beforeEach(() => {
  delete Sender.onWay
  storage.set('user', { ...issueCredential(startSession(me)), userinfo: me })
})

const pick = (name: string, content = name) => localPath(new File([content], name))
const read = async (key: string) => (await fetch(`${host}/oss/${key}`)).text()

it('stores files in their order, below the user and the type', async () => {
  const { data } = await uploadFile({
    filelist: ['一.DOC', '二.v1.xls', '三.pdf'].map((name) => pick(name)),
    type: 'room',
  })
  const keys = data.map(({ path }) => path)
  expect(keys.map((key) => key.replace(/[a-z\d]+\./, '*.'))).toEqual(
    ['doc', 'xls', 'pdf'].map((end) => `${me.id}/room/*.${end}`),
  )
  expect(await Promise.all(keys.map(read))).toEqual(['一.DOC', '二.v1.xls', '三.pdf'])
  expect(useStore().uploadSchedule).toBe(100)
})

it('ends at the first file that the store refuses, and shows the reason', async () => {
  Sender.sent = 0
  const filelist = ['a.pdf', 'b.exe', 'c.pdf'].map((name) => pick(name))
  await expect(uploadFile({ filelist, type: 'news' })).rejects.toBe('上传失败')
  expect(Sender.sent).toBe(2)
  expect(openDialogs.toast?.title).toBe('不支持该文件类型')
})

it('takes a file that has been on its way for half an hour, and no gateway for the store', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  Sender.onWay = () => void vi.advanceTimersByTime(1_800_000)
  const slow = await uploadFile({ filelist: [pick('a.pdf')], type: 'news' }).finally(() => vi.useRealTimers())
  expect(await read(slow.data[0]!.path)).toBe('a.pdf')

  Sender.onWay = () => '<html>请先登录无线网络</html>'
  await expect(uploadFile({ filelist: [pick('a.pdf')], type: 'news' })).rejects.toBe('上传失败')
})

it('lets nobody write into another folder, over a stored file or without a session', async () => {
  storage.remove('user')
  const { data } = await uploadFile({ filelist: [pick('a.pdf')], type: 'circle' })
  const [{ path }] = data as [{ path: string }]
  expect(path).toMatch(/^0\/circle\/[a-z\d]+\.pdf$/)

  for (const [key, status] of Object.entries({ [`${me.id}/room/a.pdf`]: 403, [path]: 409 })) {
    const { token } = (await (await fetch(`${host}/sts-server/sts.php`)).json()) as { token: string }
    const form = new FormData()
    form.set('key', key)
    form.set('file', new File(['x'], 'a.pdf'))
    expect(
      (await fetch(`${host}/_platform/oss/quorvia`, { method: 'POST', headers: { authorization: token }, body: form }))
        .status,
    ).toBe(status)
  }
  expect(await read(path)).toBe('a.pdf')
  expect(
    (await postFile({ url: `${host}/app/v1/file/upload`, field: 'file', file: new File(['x'], 'a.pdf') })).statusCode,
  ).toBe(401)
})

it('answers a direct upload in the form that its field asks for', async () => {
  const file = new File(['合同'], '租赁合同(终稿).pdf')
  const send = async (field: string) => {
    const { data } = await postFile({ url: `${host}/app/v1/file/upload`, field, file, formData: { type: 'room' } })
    return (JSON.parse(data) as { data: object }).data
  }
  const path = expect.stringMatching(/^system\/room\/[\d-]+\/[\w-]{16,}\/租赁合同\(终稿\)\(1\)\.pdf$/) as string
  expect(await send('file')).toEqual({ path, filename: '租赁合同(终稿)(1).pdf', size: 6, ext: 'pdf' })
  expect(await send('file[]')).toEqual([{ path }])
})
