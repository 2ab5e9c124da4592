import { expect, test } from 'vitest'
import { NoAnswer, PlatformError } from '@/platform/failure'
import { noteStatus, toastFor, troubleOf, UNAVAILABLE } from './answers'

const told = (status: number, message: string) => {
  const body = { message }
  noteStatus(body, status)
  return body
}

test.each<[string, unknown, object]>([
  ['no connection', new NoAnswer('request', 'fetch failed'), { offline: true }],
  ['a broken server', told(500, '服务器开小差了'), { final: false, text: '服务器开小差了' }],
  ['a gateway', told(502, UNAVAILABLE), { final: false, text: UNAVAILABLE }],
  [
    'a refusal',
    { statusCode: 403, data: { message: '只能查看本机构的客户' } },
    { final: true, text: '只能查看本机构的客户' },
  ],
  ['a missing record', told(404, '房源已删除'), { final: true, text: '房源已删除' }],
  ['a login that is due', { statusCode: 401, data: { message: '请先登录' } }, { final: false, text: '请先登录' }],
  ['an answer that holds no list', new TypeError('no list'), { final: false, text: UNAVAILABLE }],
  [
    'a phone without a position',
    new PlatformError('getLocation:fail', 1, '无法获取当前位置'),
    { text: '无法获取当前位置' },
  ],
  ['an error without words', new PlatformError('navigate:fail', 1), { text: UNAVAILABLE }],
])('%s has a sentence of its own, and a retry where it can help', (_, failure, trouble) =>
  expect(troubleOf(failure)).toMatchObject(trouble),
)

test('shows a lost connection instead of the page’s own message', () => {
  const own = '该城市未开通服务'
  const say = (failure: unknown) => toastFor(own, failure)
  expect(say({ statusCode: 403, data: { message: '无权查看' } })).toBe(own)
  expect(say(told(500, '服务器开小差了'))).toBe(own)
  expect(toastFor(true, told(403, '无权查看'))).toBe('无权查看')
  expect(say(told(502, UNAVAILABLE))).toBe(UNAVAILABLE)
  expect(say(new NoAnswer('request', 'fetch failed'))).toBe('网络连接失败，请稍后再试')
})
