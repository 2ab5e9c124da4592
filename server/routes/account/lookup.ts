/** Text recognition for photos of documents, and the login of a web browser by a scanned code. */
import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import * as lookup from '../../../src/api/lookup'
import { withCheckCharacter } from '../../../src/utils/identityNumber'
import { answer, refuse } from '../../answers'
import { samplePicture } from '../../data/pictures'
import { pick } from '../../data/seed'
import { storedFiles } from '../../files'
import { done, ok } from '../../lists'
import { agencies } from '../../data/agencies'

/** Finds a picture in the app's own storage by its address. The server never requests other addresses, since callers
 *  could reach its internal network that way. */
async function ownPicture(address: string) {
  const [, key] = /^(?:https?:\/\/[^/]+)?\/oss\/([^?#]+)/.exec(address) ?? []
  return key ? (storedFiles.get(decodeURIComponent(key)) ?? (await samplePicture(decodeURIComponent(key)))) : undefined
}

const shipped = (name: string) => readFileSync(new URL(`../../../public/static/quorvi/${name}.png`, import.meta.url))
const sides = [shipped('id-front'), shipped('id-back')]

function freeCompany(at = 0): { companyName: string; creditCode: string } {
  const brand = pick(['晴川里', '望海居', '云顶', '鹭江人家', '嘉禾', '五缘'], at) + (at < 6 ? '' : at)
  const [companyName, creditCode] = [`厦门${brand}房产经纪有限公司`, `91350203MA2XQ${10_000 + at}`]
  const isTaken = agencies.some((one) => one.mechanism_name === companyName || one.ZZJGDM === creditCode)
  return isTaken ? freeCompany(at + 1) : { companyName, creditCode }
}

/** Simulates text recognition. The app's sample pictures of an identity card are recognised as its front and back. Any
 *  other picture counts as the document that the caller asks for. */
answer(lookup.identVerify, async (ask) => {
  const me = ask.user()
  const { body } = (await ownPicture(ask.text('url'))) ?? refuse(422, '图片不存在，请重新上传')
  const [isFront, isBack] = sides.map((side) => side.equals(body))
  if (ask.text('type') === 'id_card') {
    const face = { data: { idNumber: withCheckCharacter('35020319900101001') } }
    return ok({ face: isBack ? undefined : face, back: isFront ? undefined : { data: {} } })
  }
  return ok(
    isFront || isBack
      ? {}
      : { ...freeCompany(), businessAddress: '厦门市思明区湖滨南路128号', legalPerson: me.card_name },
  )
})

/** The QR codes for logging in a web browser, with the time until which each can be confirmed. */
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
