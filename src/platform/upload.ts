/** Uploads files: to the object store under a key, or to an upload endpoint. */
import { $showMsg } from './dialogs'
import { NoAnswer, PlatformError } from './failure'
import { localFile } from './localFiles'
import { services } from './local'
import { request } from './network'
import { videoCover } from './pickers'

/** How long an upload waits in ms: for progress while it is being sent, and then for the answer. */
const PATIENCE = { progress: 600_000, answer: 60_000 }

function sendForm(options: {
  url: string
  form: FormData
  header?: Record<string, string>
  onProgress?(percent: number): void
}): Promise<{ statusCode: number; data: string }> {
  return new Promise((resolve, reject) => {
    // fetch reports no upload progress.
    const call = new XMLHttpRequest()
    call.open('POST', options.url)
    const begun = Date.now()
    call.timeout = PATIENCE.progress
    for (const [name, value] of Object.entries(options.header ?? {})) call.setRequestHeader(name, value)
    call.upload.onprogress = ({ loaded, total }) => {
      // `timeout` counts from the start of the request.
      call.timeout = Date.now() - begun + (loaded < total ? PATIENCE.progress : PATIENCE.answer)
      if (loaded && total) options.onProgress?.(Math.floor((loaded / total) * 100))
    }
    call.onload = () => resolve({ statusCode: call.status, data: call.responseText })
    call.onerror = () => reject(new NoAnswer('uploadFile', 'network'))
    call.ontimeout = () => reject(new NoAnswer('uploadFile', 'timeout', 5))
    call.send(options.form)
  })
}

/** `putObject` throws an error with this code if the upload is refused. The error's `message` is for the user. */
export const UPLOAD_REFUSED = 10

interface Grant {
  status?: boolean
  /** Allows one upload. */
  token?: string
}

/** Returns a still picture of the video, to upload with it: the local back end's object store can't make one. */
const still = (path: string) =>
  videoCover(path).then(
    (cover) => localFile(cover.path),
    () => undefined,
  )

export async function putObject(options: {
  /** The address that issues a credential for each file. */
  stsServer: string
  endPoint: string
  bucket: string
  key: string
  path: string
  onProgress(percent: number): void
}): Promise<void> {
  const { stsServer, endPoint, bucket, key, path, onProgress } = options
  const file = await localFile(path)
  const granted = await services.authorised((header) => request({ url: stsServer, header }))
  const { status, token } = (granted.data ?? {}) as Grant
  if (!status || !token) throw new PlatformError('initObject:fail', UPLOAD_REFUSED, '上传初始化失败')

  const form = new FormData()
  form.set('key', key)
  const cover = file.type.startsWith('video/') ? await still(path) : undefined
  if (cover) form.set('still', cover)
  form.set('file', file)
  const { statusCode, data } = await sendForm({
    url: `${endPoint}/_platform/oss/${encodeURIComponent(bucket)}`,
    form,
    header: { authorization: token },
    onProgress,
  })
  // A gateway may answer with an HTML page of its own and status 200.
  if (statusCode !== 200 || !data.startsWith('{')) {
    const [, reason] = /"message":"([^"\\]+)"/.exec(data) ?? []
    if (reason) $showMsg(reason)
    throw new PlatformError(`uploadObject:fail ${statusCode}`, UPLOAD_REFUSED, '上传失败')
  }
}

const origin = (url: string) => new URL(url, location.href).origin

/** Replaces the signs that have a meaning in addresses by their full-width forms, as in "3＃楼.pdf": a back end may use
 *  the name in the address of the stored file. */
const nameForAddress = (name: string) =>
  name.replace(/[#%?]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) + 0xfee0))

/** The session is sent to our own host only. */
export function postFile(options: {
  url: string
  field: string
  file: File
  formData?: Record<string, string>
  header?: Record<string, string>
  onProgress?(percent: number): void
}): Promise<{ statusCode: number; data: string }> {
  const { url, field, file, formData = {}, header, onProgress } = options
  const send = (session: Record<string, string>) => {
    const form = new FormData()
    for (const [name, value] of Object.entries(formData)) form.set(name, value)
    form.set(field, file, nameForAddress(file.name))
    return sendForm({ url, form, header: { ...session, ...header }, onProgress })
  }
  return origin(url) === origin(services.host || '/') ? services.authorised(send) : send({})
}
