/** Tests `sanitize` in a real browser, since it relies on the browser's HTML parser. */
import { expect, test } from '@playwright/test'
import { build, type Rollup } from 'vite'

const cases: [given: string, shown: string][] = [
  ['<p>正文 <b>重点</b></p>', '<p>正文 <b>重点</b></p>'],
  ['<script>steal()</script>后文', '后文'],
  ['<p onclick="steal()">点我</p>', '<p>点我</p>'],
  ['<iframe src="https://x.test"></iframe><form action="/pay"><input name="a">说明</form>', '说明'],
  ['<a href="javascript:steal()">链接</a>', '<a>链接</a>'],
  ['<a href="java&#10;script:steal()">链接</a>', '<a>链接</a>'],
  ['<a href="//x.test/a">链接</a>', '<a>链接</a>'],
  ['<a href="https://x.test/a?b=1">链接</a>', '<a href="https://x.test/a?b=1">链接</a>'],
  ['<img src="x" onerror="steal()">', '<img loading="lazy" alt="">'],
  ['<img src="/oss/a.jpg" width="80%">', '<img src="/oss/a.jpg" width="80%" loading="lazy" alt="">'],
  ['<img src="data:text/html;base64,AAAA">', '<img loading="lazy" alt="">'],
  ['<svg><style><img src=x onerror=steal()></style></svg>图', '<img loading="lazy" alt="">图'],
  ['<math><mtext><table><mglyph><style><img src=x onerror=steal()>', ''],
  ['<p class="platform-note ql-align-center">仿冒</p>', '<p class="ql-align-center">仿冒</p>'],
  [
    '<p style="position:fixed;color:#333;background:url(//x.test/a);font-size:14px">字</p>',
    '<p style="color:#333;font-size:14px">字</p>',
  ],
  ['<p style="color: rgb(230, 0, 0)">字</p>', '<p style="color: rgb(230, 0, 0)">字</p>'],
  // Browsers open an unclosed element again in each later paragraph. A small text could become millions of elements.
  ['<p><b>一<font size="2">二<p>三', '<p><b>一<font size="2">二</font></b></p><p>三</p>'],
  ['<p><nobr><a href="/1">一<button><p>二<p>三', '<p><a href="/1">一</a></p><p>二</p><p>三</p><p></p>'],
  ['<textarea>甲<b 乙</textarea>', '甲&lt;b 乙'],
]

test('HTML from outside keeps its text and loses everything that could run', async ({ page }) => {
  const [bundle] = (await build({
    configFile: false,
    logLevel: 'silent',
    build: { write: false, lib: { entry: 'src/platform/html.ts', name: 'cleaner', formats: ['iife'] } },
  })) as Rollup.RollupOutput[]
  await page.addScriptTag({ content: bundle!.output[0].code })
  const shown = await page.evaluate(
    (given) =>
      given.map((html) =>
        (window as unknown as { cleaner: { sanitize(html: string): string } }).cleaner.sanitize(html),
      ),
    cases.map(([given]) => given),
  )
  expect(cases.map(([given], at) => [given, shown[at]])).toEqual(cases)
})
