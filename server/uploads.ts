/** Receives files in two ways: the object store requires a token for each file, and the endpoint for direct uploads
 *  requires the user's session. */
import { randomBytes } from 'node:crypto'
import { Hono, type Context } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import sharp from 'sharp'
import { LARGEST_FILE } from '../src/platform/fileLimit'
import { Refusal, refuse } from './answers'
import type { StoredFile } from './data/pictures'
import { storedFiles } from './files'
import { boxKinds, eachBox } from './videoBoxes'
import { entryOf } from './json'
import { ok } from './lists'
import { sessionOf } from './sessions'
import { issueTicket, redeemTicket } from './tickets'
import { hasPixels, drawInTurn, LONGEST_SIDE } from './watermark'

/** The file extension decides how a file is served. Other extensions are refused. */
const types: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  bmp: 'image/bmp',
  svg: 'image/svg+xml',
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
  ...Object.fromEntries(
    ['doc', 'docx', 'xls', 'xlsx', 'ppt', 'pptx', 'ofd'].map((ending) => [ending, 'application/octet-stream']),
  ),
}
const MEGABYTE = 1024 * 1024
const upTo = (maxSize: number) => bodyLimit({ maxSize, onError: () => refuse(413, '文件过大') })
/** The largest upload requests. A request contains the file and the other fields of its form. */
const limits = { user: upTo(LARGEST_FILE + 2 * MEGABYTE), guest: upTo(10 * MEGABYTE) }

/** In milliseconds. The largest file takes that long on a slow connection. */
export const LONGEST_UPLOAD = 3_600_000

const endingOf = (name: string) => /\.([a-z\d]+)$/i.exec(name)?.[1]?.toLowerCase() ?? ''
const typeOf = (name: string) => entryOf(types, endingOf(name)) ?? refuse(415, '不支持该文件类型')

const read = async (file: File) => new Uint8Array(await file.arrayBuffer())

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

const FILM = /^(video\/(mp4|quicktime)|audio\/mp4)$/
const PHOTO = /^image\/(jpeg|png|webp)$/
/** Removes the metadata if `type` fits `FILM` or `PHOTO`. Metadata could identify an anonymous author, or reveal where
 *  somebody lives. */
async function stripped(file: File, type: string): Promise<StoredFile> {
  const body = await read(file)
  if (FILM.test(type)) blankNotes(Buffer.from(body.buffer))
  return { body: PHOTO.test(type) ? await bare(body) : body, type }
}

/** Removes a photo's metadata. Refuses a file that can't be read, since its metadata couldn't be removed. */
async function bare(body: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const unread = () => refuse(415, '图片无法识别，请换一张')
  if (!hasPixels(body)) unread()
  const photo = sharp(body, { failOn: 'none' })
  const { exif, xmp, iptc, width, height } = await photo.metadata().catch(unread)
  const isLarge = Math.max(width, height) > LONGEST_SIDE
  if (!isLarge && !exif && !xmp && !iptc) return body
  const picture = photo.autoOrient().keepIccProfile().jpeg({ quality: 92, force: false })
  // Large photos are scaled down once, so that drawing a watermark on them is quick.
  if (isLarge) picture.resize(LONGEST_SIDE, LONGEST_SIDE, { fit: 'inside' })
  return new Uint8Array(await drawInTurn(() => picture.toBuffer()).catch(unread))
}

export const uploads = new Hono()

uploads.onError((error, context) => {
  if (!(error instanceof Refusal)) console.error('upload', error)
  const [status, message] = error instanceof Refusal ? [error.status, error.message] : [500, '上传失败']
  return context.json({ status: false, message }, status as 400)
})
uploads.use('*', limits.user)

/** The credential allows a single upload to this folder. */
uploads.get('/sts-server/sts.php', (context) => {
  const folder = `${sessionOf(context.req.header('authorization'))?.user.id ?? 0}/`
  return context.json({ status: true, token: issueTicket('upload', folder, LONGEST_UPLOAD), folder })
})

const formOf = (context: Context) => context.req.formData().catch(() => refuse(400, '没有收到文件'))
const fileIn = (form: FormData, field: string) => {
  const file = form.get(field)
  return file instanceof File ? file : refuse(400, '没有收到文件')
}

uploads.post('/_platform/oss/:bucket', async (context) => {
  // The credential is checked before the file is read.
  const folder = redeemTicket('upload', context.req.header('authorization') ?? '')
  if (folder === '0/') await limits.guest(context, () => Promise.resolve())
  const form = await formOf(context)
  const key = String(form.get('key'))
  if (!key.startsWith(folder) || !/^[\w-]+(\/[\w-]+)+(\.[a-z\d]+)?$/i.test(key)) refuse(403, '没有写入该位置的权限')
  const file = fileIn(form, 'file')
  const still = form.get('still')
  const kept = await stripped(file, typeOf(key))
  // A stored file can't be replaced, since other people's records may show it.
  if (storedFiles.has(key)) refuse(409, '已保存的文件不能替换')
  storedFiles.set(key, kept)
  if (still instanceof File) storedFiles.set(`${key}/still`, { body: await read(still), type: 'image/jpeg' })
  return context.json({ status: true })
})

const identityFolder = ({ id }: { id: number }) => `user/${id}`
export function removeIdentityPhotos(user: { id: number }): void {
  for (const key of storedFiles.keys()) if (key.startsWith(`system/${identityFolder(user)}/`)) storedFiles.delete(key)
}

/** Everybody who knows a file's address can read it, so the address contains a random part. */
async function store(file: File, folder: string) {
  const name = file.name.replace(/[/\\?#%<>"|*:]/g, '').slice(-120)
  const ending = endingOf(name)
  const type = typeOf(name)
  const day = new Date().toISOString().slice(0, 10)
  const path = `system/${folder}/${day}/${randomBytes(18).toString('base64url')}/${name}`
  storedFiles.set(path, await stripped(file, type))
  return { path, filename: name, size: file.size, ext: ending }
}

uploads.post('/app/v1/file/upload', async (context: Context) => {
  const { user } = sessionOf(context.req.header('authorization')) ?? refuse(401, '请先登录')
  const form = await formOf(context)
  const type = /^[a-z]+$/.exec(String(form.get('type') ?? ''))?.[0] ?? 'file'
  const folder = type === 'user' ? identityFolder(user) : type
  const several = form.getAll('file[]').filter((file) => file instanceof File)
  const data = several.length
    ? await Promise.all(several.map(async (file) => ({ path: (await store(file, folder)).path })))
    : await store(fileIn(form, 'file'), folder)
  return context.json(ok(data))
})
