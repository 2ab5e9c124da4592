import { afterEach, expect, it, vi } from 'vitest'
import { download } from './download'
import { localFile } from './localFiles'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** A download in four parts, with `seconds` before each. */
function arriving(seconds: number, type = 'application/pdf') {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
    let parts = 0
    const body = new ReadableStream({
      async pull(stream) {
        await new Promise((next, fail) => {
          setTimeout(next, seconds * 1000)
          signal?.addEventListener('abort', () => fail(signal.reason as Error))
        })
        if (parts++ < 4) stream.enqueue(new TextEncoder().encode(`${parts}`))
        else stream.close()
      },
    })
    return new Response(body, { headers: { 'content-type': type, 'content-length': '4' } })
  })
}

it('waits for a slow connection, and gives up a dead one', async () => {
  arriving(50)
  const onProgress = vi.fn()
  const slow = download({ url: 'http://localhost/a.pdf', onProgress })
  await vi.advanceTimersByTimeAsync(300_000)
  expect(await (await localFile((await slow).tempPath)).text()).toBe('1234')
  expect(onProgress.mock.calls.flat()).toEqual([25, 50, 75, 100])

  arriving(70)
  const dead = expect(download({ url: 'http://localhost/a.pdf' })).rejects.toThrow('网络连接失败')
  await vi.advanceTimersByTimeAsync(70_000)
  await dead
})

it('doesn’t store a gateway’s error page as the file', async () => {
  arriving(0, 'text/html; charset=utf-8')
  await expect(download({ url: 'http://localhost/a.pdf' })).rejects.toThrow('网络连接失败')
  await expect(localFile('http://localhost/a.pdf')).rejects.toThrow('文件无法读取')
})
