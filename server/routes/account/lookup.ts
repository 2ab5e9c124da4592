/** Reading documents, and logging a web browser in with a scanned code. */
import { randomBytes } from 'node:crypto'
import * as lookup from '../../../src/api/lookup'
import { answer, refuse } from '../../answers'
import { picture } from '../../data/pictures'
import { stored } from '../../files'
import { done, ok } from '../../lists'

/** Only pictures of the own image host are read; no other address is ever asked. */
async function isOwnPicture(address: string) {
  const [, key] = /^(?:https?:\/\/[^/]+)?\/oss\/([^?#]+)/.exec(address) ?? []
  return !!key && !!(stored.get(decodeURIComponent(key)) ?? (await picture(decodeURIComponent(key))))
}

/** Stands in for text recognition: it takes any picture for the document asked for, on both of its sides. */
answer(lookup.identVerify, async (ask) => {
  const me = ask.user()
  if (!(await isOwnPicture(ask.text('url')))) refuse(422, '图片不存在，请重新上传')
  if (ask.text('type') === 'id_card') {
    const data = { name: me.card_name || me.nickname, idNumber: '350203199001010018' }
    return ok({ face: { data }, back: { data: {} } })
  }
  return ok({
    companyName: '厦门晴川里房产经纪有限公司',
    creditCode: '91350203MA2XQ7T95K',
    businessAddress: '厦门市思明区湖滨南路128号',
    legalPerson: me.card_name || me.nickname,
  })
})

/** Codes that a web browser shows, and until when each may be confirmed. */
const shown = new Map<string, number>()
export function newLoginCode(): string {
  const code = randomBytes(16).toString('base64url')
  shown.set(code, Date.now() + 120_000)
  return code
}
answer(lookup.scanAppUserLogin, (ask) => {
  ask.user()
  const code = ask.text('code')
  const valid = (shown.get(code) ?? 0) > Date.now()
  shown.delete(code)
  return valid ? done : refuse(422, '二维码已失效，请刷新后重试')
})
