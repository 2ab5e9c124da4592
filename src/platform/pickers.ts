/** Pictures and videos from the album or the camera. */
import { app } from './app'
import { actionSheet, toast } from './dialogs'
import { markAsEdited } from './entered'
import { cancelled, PlatformError } from './failure'
import { LARGEST_FILE } from './fileLimit'
import { extensionOf, localPath } from './localFiles'

type Source = 'album' | 'camera'

export interface PickedImage {
  path: string
  name: string
  size: number
  type: string
  file: File
}

export interface PickedVideo {
  path: string
  file: File
  /** Seconds. */
  duration: number
  size: number
  width: number
  height: number
}

interface ChooserOptions {
  accept: string
  multiple?: boolean
  camera?: boolean
}

/** Safari opens a file chooser only in direct response to a tap, so callers must not await an import or a request
 *  first. A tap on an action sheet counts, too. */
export async function chooseFiles({ accept, multiple = false, camera = false }: ChooserOptions): Promise<File[]> {
  const files = await app.covered(
    () =>
      new Promise<File[]>((resolve, reject) => {
        const input = document.createElement('input')
        input.type = 'file'
        input.accept = accept
        input.multiple = multiple
        if (camera) input.setAttribute('capture', 'environment')
        input.hidden = true
        const settled = () => {
          input.remove()
          if (input.files?.length) resolve([...input.files])
          else reject(cancelled('choose'))
        }
        input.addEventListener('change', settled)
        input.addEventListener('cancel', settled)
        document.body.append(input)
        input.click()
      }),
  )
  if (files.some(({ size }) => size > LARGEST_FILE)) refused('文件过大')
  // A file that is still in a cloud may arrive empty.
  const filled = files.filter(({ size }) => size)
  if (filled.length < files.length) void toast({ title: '文件是空的，请重新选择', icon: 'none' })
  if (!filled.length) throw cancelled('choose')
  markAsEdited()
  return filled
}

/** Shows the message, then throws as if the user had cancelled, so that the caller shows no second message. */
function refused(title: string): never {
  void toast({ title, icon: 'none' })
  throw cancelled('choose')
}

async function chooseSource(sources: Source[]): Promise<Source> {
  if (sources.length < 2) return sources[0] ?? 'album'
  const { index } = await actionSheet({ items: ['拍摄', '从相册选择'] })
  return index === 0 ? 'camera' : 'album'
}

/** Returns the media type for a picture's extension. If the `accept` of a file input lists extensions instead of media
 *  types, some phones offer only their file manager, not the album. */
const mediaType = (extension: string) => `image/${{ jpg: 'jpeg', svg: 'svg+xml' }[extension] ?? extension}`

const IMAGES = ['jpg', 'jpeg', 'png', 'gif', 'webp', 'svg', 'bmp']

const loadImage = (src: string): Promise<HTMLImageElement> =>
  new Promise((resolve, reject) => {
    const image = new Image()
    if (/^https?:/.test(src)) image.crossOrigin = 'anonymous'
    image.addEventListener('load', () => resolve(image))
    image.addEventListener('error', () => reject(new PlatformError('getImageInfo:fail', 1, '图片无法读取')))
    image.src = src
  })

const toFile = (canvas: HTMLCanvasElement, name: string, type: string, quality?: number): Promise<File> =>
  new Promise((resolve, reject) =>
    canvas.toBlob(
      (blob) =>
        blob ? resolve(new File([blob], name, { type: blob.type })) : reject(new PlatformError('canvas:fail', 1)),
      type,
      quality,
    ),
  )

/** Draws an SVG into a PNG, since the back end doesn't show uploaded SVGs. A small SVG is enlarged, so that it stays
 *  sharp. */
async function drawnSvg(file: File): Promise<File> {
  // Browsers refuse to export some SVGs that come from a `blob:` address.
  const address = `data:image/svg+xml,${encodeURIComponent(await file.text())}`
  const image = await loadImage(address).catch(() => refused('图片无法读取'))
  const longest = Math.max(image.naturalWidth, image.naturalHeight)
  const scale = Math.min(Math.max(longest, 1600), 4096) / longest
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(image.naturalWidth * scale)
  canvas.height = Math.round(image.naturalHeight * scale)
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height)
  return toFile(canvas, file.name.replace(/(\.svg)?$/i, '.png'), 'image/png')
}

export interface Crop {
  width: number
  height: number
  /** 1 to 100. */
  quality?: number
}

/** Cuts out the largest centred part with the wanted aspect ratio, scaled down to at most `width` by `height`. */
async function cropped(file: File, { width, height, quality = 80 }: Crop): Promise<File> {
  const image = await loadImage(localPath(file)).catch(() => refused('图片无法读取'))
  const [w, h] = [image.naturalWidth || width, image.naturalHeight || height]
  const scale = Math.min(w / width, h / height)
  const [cutWidth, cutHeight] = [width * scale, height * scale]
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * Math.min(1, scale))
  canvas.height = Math.round(height * Math.min(1, scale))
  const drawing = canvas.getContext('2d')!
  const place = [(w - cutWidth) / 2, (h - cutHeight) / 2, cutWidth, cutHeight] as const
  drawing.drawImage(image, ...place, 0, 0, canvas.width, canvas.height)
  const type = file.type === 'image/png' ? 'image/png' : 'image/jpeg'
  return toFile(
    canvas,
    file.name.replace(/\.[^.]*$/, '') + (type === 'image/png' ? '.png' : '.jpg'),
    type,
    quality / 100,
  )
}

export async function pickImages(
  options: {
    count?: number
    sources?: Source[]
    /** With or without the dot. */
    extensions?: string[]
    crop?: Crop
  } = {},
): Promise<{ paths: string[]; files: PickedImage[] }> {
  const { count = 9, sources = ['album', 'camera'], crop } = options
  const extensions = (options.extensions ?? IMAGES).map((one) => one.replace('.', '').toLowerCase())
  const camera = (await chooseSource(sources)) === 'camera'
  const accept = camera ? 'image/*' : extensions.map(mediaType).join(',')
  const chosen = await chooseFiles({ accept, multiple: count > 1, camera })

  const fitting = chosen.filter(({ name, type }) => extensions.includes(extensionOf(name, type)))
  const unreadable = '不支持该图片格式'
  if (!fitting.length) refused(unreadable)
  if (fitting.length > count) void toast({ title: `最多选择${count}张图片`, icon: 'none' })
  else if (fitting.length < chosen.length) void toast({ title: unreadable, icon: 'none' })

  const files = await Promise.all(
    fitting.slice(0, count).map(async (one) => {
      const picture = extensionOf(one.name, one.type) === 'svg' ? await drawnSvg(one) : one
      const file = crop ? await cropped(picture, crop) : picture
      return { path: localPath(file), name: file.name, size: file.size, type: file.type, file }
    }),
  )
  return { paths: files.map(({ path }) => path), files }
}

const loadVideo = (src: string): Promise<HTMLVideoElement> =>
  new Promise((resolve, reject) => {
    const video = document.createElement('video')
    if (/^https?:/.test(src)) video.crossOrigin = 'anonymous'
    video.muted = true
    video.playsInline = true
    video.preload = 'auto'
    const fail = () => reject(new PlatformError('getVideoInfo:fail', 1, '视频无法读取'))
    const patience = setTimeout(fail, 15000)
    video.addEventListener('error', fail)
    video.addEventListener('loadedmetadata', () => {
      clearTimeout(patience)
      resolve(video)
    })
    video.src = src
  })

const limitText = (seconds: number): string => (seconds < 60 ? `${seconds}秒` : `${Math.floor(seconds / 60)}分钟`)

export async function pickVideo(options: { sources?: Source[]; maxDuration?: number } = {}): Promise<PickedVideo> {
  const { sources = ['album', 'camera'], maxDuration = Infinity } = options
  const camera = (await chooseSource(sources)) === 'camera'
  const [file] = (await chooseFiles({ accept: 'video/*', camera })) as [File]
  const path = localPath(file)
  const video = await loadVideo(path).catch(() => refused('视频无法读取'))
  const { duration, videoWidth: width, videoHeight: height } = video
  // The browser plays the sound of a film whose pictures it can't decode.
  if (!width) refused('视频无法读取')
  if (duration > maxDuration) refused(`视频不能超过${limitText(maxDuration)}`)
  return { path, file, duration, size: file.size, width, height }
}

const inTime = <T>(work: Promise<T>): Promise<T> =>
  Promise.race([
    work,
    new Promise<never>((_, reject) =>
      setTimeout(() => reject(new PlatformError('getVideoInfo:fail', 1, '视频无法读取')), 5000),
    ),
  ])

export async function videoCover(path: string): Promise<{ path: string }> {
  const video = await loadVideo(path)
  // An iPhone loads no frame before the video plays.
  await inTime(video.play())
  video.pause()
  const moved = new Promise((resolve) => video.addEventListener('seeked', resolve, { once: true }))
  video.currentTime = Math.min(0.1, video.duration || 0.1)
  await inTime(moved)
  const canvas = document.createElement('canvas')
  canvas.width = video.videoWidth
  canvas.height = video.videoHeight
  canvas.getContext('2d')!.drawImage(video, 0, 0)
  return { path: localPath(await toFile(canvas, 'cover.jpg', 'image/jpeg', 0.85)) }
}
