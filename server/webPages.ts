/** The small web pages beside the app, such as the loan calculator. */
import { Hono, type Context } from 'hono'
import { readFileSync } from 'node:fs'
import { toString } from 'qrcode'
import { dispatch } from './answers'
import { entryOf } from './json'
import { communities } from './samples/estates'
import { homeCommunities } from './samples/projectSamples'
import { newLoginCode } from './routes/account/lookup'

const read = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8')
const assets = {
  'tokens.css': read('../src/styles/tokens.css'),
  'page.css': read('./web/page.css'),
  'back.js': read('./web/back.js'),
  'map.css': read('../node_modules/leaflet/dist/leaflet.css') + read('./web/map.css'),
  'leaflet.js': read('../node_modules/leaflet/dist/leaflet.js'),
}

const page = (name: string, texts: Record<string, string> = {}) => {
  const filled = read(`./web/${name}.html`).replace(/\{\{(\w+)\}\}/g, (_, key: string) => texts[key] ?? '')
  return (
    '<!doctype html><html lang="zh-CN"><meta charset="utf-8">' +
    '<meta name="viewport" content="width=device-width,initial-scale=1,viewport-fit=cover">' +
    `<link rel="stylesheet" href="/h5/tokens.css"><link rel="stylesheet" href="/h5/page.css">${filled}</html>`
  )
}

export const webPages = new Hono()

for (const [path, name] of [
  ['/calc/', 'calc'],
  ['/vr/index.html', 'vr'],
  ['/downloads/', 'downloads'],
  ['/h5/module/periphery.html', 'periphery'],
  ['/h5/module/weekly.html', 'weekly'],
  ['/h5/module/links.html', 'links'],
  ['/h5/module/certify.html', 'certify'],
] as const)
  webPages.get(path, (context) => context.html(page(name)))

// Pages that other services host in a real installation.
const serviceChat = { title: '在线客服', text: '你好！有问题可以在“客服中心”留言，我们会尽快回复。' }
for (const [path, texts] of Object.entries({
  '/chat/index': serviceChat,
  '/chat/mobile': serviceChat,
  '/h5/filing.html': { title: '备案查询', text: '演示用的备案号均为虚构，没有可查询的记录。' },
}))
  webPages.get(path, (context) => context.html(page('outside', texts)))

for (const [name, text] of Object.entries(assets))
  webPages.get(`/h5/${name}`, (context) =>
    context.body(text, 200, {
      'content-type': name.endsWith('.js') ? 'text/javascript' : 'text/css',
      'cache-control': 'public, max-age=86400',
    }),
  )

webPages.get('/h5/login.html', async (context) => {
  const address = new URL(`/?qrCode=${newLoginCode()}`, context.req.url)
  return context.html(page('login', { code: await toString(address.href, { type: 'svg', margin: 0 }) }))
})

webPages.get('/downloads/logo.png', (context) =>
  context.body(read('../public/static/quorvi/logo.svg'), 200, { 'content-type': 'image/svg+xml' }),
)

const estates = communities.map(([name, alias, district, area, address, [lat, lng], price, year, , households]) => ({
  id: homeCommunities.find(({ LPMC }) => LPMC === name)!.id,
  name: alias ? `${name}(${alias})` : name,
  district,
  area,
  address,
  lat,
  lng,
  price,
  year,
  households,
}))
webPages.get('/h5/module/mapRoom.html', (context) =>
  context.html(page('mapRoom', { estates: JSON.stringify(estates) })),
)

const titles: Record<string, string> = { user: '用户协议', private: '隐私政策' }

webPages.get('/protocol/:file{[a-z]+\\.html}', async (context: Context) => {
  const title = entryOf(titles, context.req.param('file')!.replace('.html', ''))
  if (!title) return context.notFound()
  const { body } = await dispatch({ method: 'GET', path: '/sys/thirdparty', query: { name: title }, body: {} })
  const [agreement] = (body as { list?: { content: string }[] }).list ?? []
  return context.html(page('protocol', { title: `Quorvi${title}`, content: agreement?.content ?? '' }))
})
