/** Receives files in two ways: the object store requires a token for each file, and the endpoint for direct uploads
 *  requires the user's session. */
import { randomBytes } from 'node:crypto'
import { Hono, type Context } from 'hono'
import sharp, { type Sharp } from 'sharp'
import { LARGEST_FILE } from '../src/platform/fileLimit'
import { Refusal, refuse } from './answers'
import type { StoredFile } from './data/pictures'
import { storedFiles } from './files'
import { boxKinds, eachBox } from './videoBoxes'
import { entryOf } from './json'
import { ok } from './lists'
import { sessionOf } from './sessions'
import { issueTicket, redeemTicket } from './tickets'
import { drawInTurn, isPhoto, LONGEST_SIDE, longestSide, MOST_POINTS } from './watermark'

/** The file extension decides how a file is served. Other extensions are refused. */
const types: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  bmp: 'image/bmp',
  mp4: 'video/mp4',
  m4v: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  wav: 'audio/wav',
  pdf: 'application/pdf',
  txt: 'text/plain; charset=utf-8',
  csv: 'text/csv; charset=utf-8',
  zip: 'application/zip',
  // Browsers don't show files of this type. For an SVG that is needed: drawing a small but malicious one can take hours.
  ...Object.fromEntries(
    ['doc', 'docx', 'xls', 'xlsx', 'ppt', 'pptx', 'ofd', 'svg'].map((ending) => [ending, 'application/octet-stream']),
  ),
}
const MEGABYTE = 1024 * 1024
/** The largest upload requests, in bytes. A request contains the file and the other fields of its form. */
const limits = { user: LARGEST_FILE + 2 * MEGABYTE, guest: 10 * MEGABYTE }

/** In milliseconds. The largest file takes that long on a slow connection. */
export const LONGEST_UPLOAD = 3_600_000

const endingOf = (name: string) => /\.([a-z\d]+)$/i.exec(name)?.[1]?.toLowerCase() ?? ''
const typeOf = (name: string) => entryOf(types, endingOf(name)) ?? refuse(415, '不支持该文件类型')

/** A video file consists of nested boxes. Metadata is removed in three places: at the top level, in the `moov` box, and
 *  in the `trak` boxes inside `moov`. */
const HOLDERS = boxKinds('moov', 'trak')
/** Boxes with metadata, such as the place of the recording. */
const NOTES = boxKinds('udta', 'meta', 'uuid')

/** Blanks the metadata. The file keeps its length, since a video refers to its frames by their position. */
function blankNotes(film: Buffer, [holder, ...inner] = HOLDERS): void {
  eachBox(film, (kind, at, from, to) => {
    if (kind === holder) blankNotes(film.subarray(from, to), inner)
    if (!NOTES.includes(kind)) return
    film.write('free', at + 4)
    film.subarray(from, to).fill(0)
  })
}

const unread = () => refuse(415, '图片无法识别，请换一张')

const GIF = /^GIF8/
const BMP = /^BM.{13}\0{3}.{8}/s
/** An AVIF begins with the list of formats that it fits, which contains "avif" or "avis". */
const AVIF = /^.{4}ftyp(.{4})*avi[fs]/s
/** A list of BMPs. Older browsers show its first picture. */
const BMP_LIST = /^BA.{12}BM/s

/** The longest side that a GIF or BMP states, and 0 for other files. Browsers reserve memory for all stated pixels, even
 *  if the file contains a single one. */
async function statedSide(body: Uint8Array<ArrayBuffer>, start: string): Promise<number> {
  const bytes = Buffer.from(body.buffer)
  if (BMP.test(start)) return Math.max(...[18, 22].map((at) => Math.abs(bytes.readInt32LE(at))))
  if (!GIF.test(start)) return 0
  // The first frame can be larger than the size at the beginning of the file.
  const { width, height } = await sharp(body).metadata().catch(unread)
  return Math.max(width, height, bytes.readUInt16LE(6), bytes.readUInt16LE(8))
}

/** A moving picture with a longer side keeps only its first frame: a few of them in a list could stop a phone. */
const LONGEST_MOVING_SIDE = 1024

const redrawn = async (picture: Sharp) =>
  new Uint8Array(await drawInTurn('upload', () => picture.toBuffer()).catch(unread))

const FILM = /^(video\/(mp4|quicktime)|audio\/mp4)$/
const PHOTO = /^image\/(jpeg|png|webp)$/
/** Removes the metadata of photos and films, which could identify an anonymous author, or reveal where somebody lives.
 *  Refuses pictures that could stop a phone. Browsers show a picture whatever its `type`, so its content decides. */
async function stripped(file: File, type: string): Promise<StoredFile> {
  const body = new Uint8Array(await file.arrayBuffer())
  if (isPhoto(body)) return { body: await bare(body), type }
  const start = Buffer.from(body.subarray(0, 144)).toString('latin1')
  const side = await statedSide(body, start)
  if (AVIF.test(start) || BMP_LIST.test(start) || side > LONGEST_SIDE || (PHOTO.test(type) && !side)) unread()
  if (FILM.test(type)) blankNotes(Buffer.from(body.buffer))
  return { body: GIF.test(start) && side > LONGEST_MOVING_SIDE ? await redrawn(sharp(body)) : body, type }
}

/** Removes a photo's metadata. Refuses a file that can't be read, since its metadata couldn't be removed. */
async function bare(body: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const photo = sharp(body, { failOn: 'none' })
  const { exif, xmp, iptc, width, height, pages = 1, isProgressive } = await photo.metadata().catch(unread)
  // Decoding a progressive photo takes memory for all its pixels at once.
  if (isProgressive && width * height > MOST_POINTS) refuse(413, '图片过大，请换一张')
  const side = Math.max(width, height)
  const most = longestSide(width, height)
  const isMoving = pages > 1 || Buffer.from(body.buffer).includes('acTL')
  const longest = isMoving ? LONGEST_MOVING_SIDE : most
  if (side <= longest && !exif && !xmp && !iptc) return body
  const picture = photo.autoOrient().keepIccProfile().jpeg({ quality: 92, force: false })
  // Large photos are scaled down once, so that drawing a watermark on them is quick.
  if (side > most) picture.resize(most, most, { fit: 'inside' })
  return redrawn(picture)
}

export const uploads = new Hono()

uploads.onError((error, context) => {
  if (!(error instanceof Refusal)) console.error('upload', error)
  const [status, message] = error instanceof Refusal ? [error.status, error.message] : [500, '上传失败']
  return context.json({ status: false, message }, status as 400)
})

/** The credential allows a single upload to this folder. */
uploads.get('/sts-server/sts.php', (context) => {
  const folder = `${sessionOf(context.req.header('authorization'))?.user.id ?? 0}/`
  return context.json({ status: true, token: issueTicket('upload', folder, LONGEST_UPLOAD), folder })
})

/** Refuses a request that is too large, or doesn't state its size, before reading it. */
function formOf(context: Context, largest: number): Promise<FormData> {
  const size = context.req.header('content-length') ?? refuse(411, '没有说明文件大小')
  if (Number(size) > largest) refuse(413, '文件过大')
  return context.req.formData().catch(() => refuse(400, '没有收到文件'))
}
const fileIn = (form: FormData) => {
  const file = form.get('file')
  return file instanceof File ? file : refuse(400, '没有收到文件')
}

uploads.post('/_platform/oss/:bucket', async (context) => {
  // The credential is checked before the file is read.
  const folder = redeemTicket('upload', context.req.header('authorization') ?? '')
  const form = await formOf(context, folder === '0/' ? limits.guest : limits.user)
  const key = String(form.get('key'))
  if (!key.startsWith(folder) || !/^[\w-]+(\/[\w-]+)+(\.[a-z\d]+)?$/i.test(key)) refuse(403, '没有写入该位置的权限')
  const file = fileIn(form)
  const still = form.get('still')
  const kept = await stripped(file, typeOf(key))
  const keptStill = still instanceof File && (await stripped(still, 'image/jpeg'))
  // A stored file can't be replaced, since other people's records may show it.
  if (storedFiles.has(key)) refuse(409, '已保存的文件不能替换')
  storedFiles.set(key, kept)
  if (keptStill) storedFiles.set(`${key}/still`, keptStill)
  return context.json({ status: true })
})

const identityFolder = ({ id }: { id: number }) => `user/${id}`
export function removeIdentityPhotos(user: { id: number }): void {
  for (const key of storedFiles.keys()) if (key.startsWith(`system/${identityFolder(user)}/`)) storedFiles.delete(key)
}

/** Everybody who knows a file's address can read it, so the address contains a random part. */
async function store(file: File, folder: string) {
  const plainName = file.name.replace(/[/\\?#%<>"|*:]/g, '').slice(-120)
  // The app leaves out one number in parentheses. Without this one, it would cut the name "合同(2026).pdf".
  const name = plainName.replace(/(?=\.[^.]*$)/, '(1)')
  const ending = endingOf(name)
  const type = typeOf(name)
  const day = new Date().toISOString().slice(0, 10)
  const path = `system/${folder}/${day}/${randomBytes(18).toString('base64url')}/${name}`
  storedFiles.set(path, await stripped(file, type))
  return { path, filename: name, size: file.size, ext: ending }
}

uploads.post('/app/v1/file/upload', async (context: Context) => {
  const { user } = sessionOf(context.req.header('authorization')) ?? refuse(401, '请先登录')
  const form = await formOf(context, limits.user)
  const type = /^[a-z]+$/.exec(String(form.get('type') ?? ''))?.[0] ?? 'file'
  const folder = type === 'user' ? identityFolder(user) : type
  const several = form.getAll('file[]').filter((file) => file instanceof File)
  const data = several.length
    ? await Promise.all(several.map(async (file) => ({ path: (await store(file, folder)).path })))
    : await store(fileIn(form), folder)
  return context.json(ok(data))
})
