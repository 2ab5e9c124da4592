import { people, type User } from '../../server/data/people'
import { logIn, phones, top } from '../app'
import { longTasks, middle, ms, tapTo, tasksText, type Bench } from './tools'

const [reader] = people as [User]
const COUNT = 1000

export default async function ({ page, report }: Bench) {
  await page.request.post('/app/v2/PHONE_LOGIN/sms/send', { data: { phone: phones.agent, type: 'PHONE_LOGIN' } })
  const login = await page.request.post('/app/v2/user/login', { data: { phone: phones.agent, code: '123456' } })
  const { token } = (await login.json()) as { token: { token: string } }

  /** Connects as the agent. The returned function sends texts, and waits until the server has stored them. */
  const connect = () =>
    page.evaluateHandle(
      async ([credential, receiver]) => {
        const socket = new WebSocket(`ws://${location.host}/connect?token=${credential}`)
        await new Promise((opened) => (socket.onopen = opened))
        return (texts: string[]) =>
          new Promise((done) => {
            let left = texts.length
            socket.onmessage = () => --left || done(0)
            for (const content of texts)
              socket.send(JSON.stringify({ serverType: 0, receiver, subData: { messageType: 1, content } }))
          })
      },
      [token.token, reader.u_number],
    )

  await page.goto('/static/quorvi/logo.svg')
  const texts = Array.from({ length: COUNT }, (_, at) => `第${at}条：${'这套房采光不错。'.repeat(1 + (at % 4))}`)
  await (await connect()).evaluate((write, all) => write(all), texts)

  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  await page.getByText('消息', { exact: true }).tap()
  await page.getByRole('tab', { name: '私信' }).tap()
  const openings: number[] = []
  for (let n = 0; n < 5; n++) {
    if (n) await top(page).getByRole('button', { name: '返回' }).tap()
    await page.locator('.chat-row').first().waitFor({ state: 'detached' })
    await top(page).locator('.person-row').first().waitFor()
    await page.waitForTimeout(500)
    openings.push(await tapTo(page, '.person-row', '.chat-row'))
    await page.waitForTimeout(500)
  }
  report('tap on a conversation to its last bubble', ms(middle(openings)), '150 ms')

  const tasks = await longTasks(page, () =>
    page.locator('.chat-list').evaluate(async (area, count) => {
      const rows = area.getElementsByClassName('chat-row')
      while (rows.length < count) {
        area.scrollTop -= 300
        await new Promise(requestAnimationFrame)
      }
    }, COUNT),
  )
  report('scrolling back through 1,000 messages: tasks over 50 ms', tasksText(tasks), '0')

  const agent = await connect()
  const [typed, arrived] = await agent.evaluate(async (write) => {
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
    const [field, area] = [document.querySelector('textarea')!, document.querySelector('.chat-list')!]
    area.scrollTop = 0
    const times: [number[], number[]] = [[], []]
    for (let n = 0; n < 7; n++) {
      await new Promise((calm) => setTimeout(calm, 300))
      let start = performance.now()
      field.value += '字'
      field.dispatchEvent(new Event('input'))
      await painted()
      times[0].push(performance.now() - start)

      start = performance.now()
      await write([`新消息${n}`])
      while (!area.querySelector('.some:last-child')!.textContent.includes(`新消息${n}`))
        await new Promise((next) => setTimeout(next))
      await painted()
      times[1].push(performance.now() - start)
    }
    return times
  })
  report('a typed character over 1,000 messages', ms(middle(typed)), '50 ms')
  report('an arriving message over 1,000 messages', ms(middle(arrived)), '50 ms')
}
