/** `uploadFile` uploads to the app's object store, `uploadDocument` and `uploadAttachment` to the back end. */
import type { PlatformError } from '@/platform/failure'
import { extensionOf, localFile } from '@/platform/localFiles'
import { postFile, putObject, UPLOAD_REFUSED } from '@/platform/upload'
import { settings } from '@/settings'
import { useStore } from '@/store'
import { storedSession } from '@/store/session'

/** The folder that an upload is stored in. */
export type UploadType = 'room' | 'house' | 'news' | 'circle' | 'user' | 'chat'

/** Like `Math.random`, but impossible to predict: anybody who knows a file's key can read the file. */
function secureRandom(): number {
  const [high = 0, low = 0] = crypto.getRandomValues(new Uint32Array(2))
  return (high + low / 2 ** 32) / 2 ** 32
}

async function newKey(path: string, type: UploadType): Promise<string> {
  const file = await localFile(path)
  const extension = extensionOf(file.name, file.type)
  const random = secureRandom().toString(36).slice(3, 20)
  return `${storedSession()?.userinfo.id ?? 0}/${type}/${random}${Date.now()}${extension && `.${extension}`}`
}

async function uploadOne(path: string, type: UploadType): Promise<{ path: string }> {
  const key = await newKey(path, type)
  const { bucket, storeEndpoint: endPoint, webHost } = settings
  try {
    await putObject({
      stsServer: `${webHost}/sts-server/sts.php`,
      endPoint,
      bucket,
      key,
      path,
      onProgress: useStore().setUploadSchedule,
    })
  } catch (failure) {
    const { code, message } = failure as PlatformError
    throw code === UPLOAD_REFUSED ? message : failure
  }
  return { path: key }
}

/** If the store refuses a file, this rejects with a text for the user. */
export async function uploadFile({ filelist, type }: { filelist: string[]; type: UploadType }) {
  const data: { path: string }[] = []
  for (const path of filelist) data.push(await uploadOne(path, type))
  return { data }
}

export interface DirectFile {
  /** The path on the image host. */
  path: string
  filename: string
  size: number
  ext: string
}

type Sending = Pick<Parameters<typeof postFile>[0], 'header' | 'onProgress'>

/** Posts one file to the upload endpoint. With the field "file[]" it answers with a list. */
async function post(path: string, field: 'file' | 'file[]', type: string, sending: Sending): Promise<DirectFile> {
  const { statusCode, data } = await postFile({
    url: `${settings.apiHost}/app/v1/file/upload`,
    field,
    file: await localFile(path),
    formData: { type },
    ...sending,
  })
  // A gateway may answer with a web page. `JSON.parse` then throws, so the upload fails, as it should.
  const answer = statusCode === 200 ? (JSON.parse(data) as { data?: DirectFile | DirectFile[] }) : {}
  const [stored] = [answer.data].flat()
  if (!stored?.path) throw new Error(`the upload endpoint answered ${statusCode}`)
  return stored
}

/** Stores a document under its own name. */
export const uploadDocument = (
  path: string,
  type: UploadType | 'file' = 'room',
  header: Record<string, string> = settings.uploadIdentity,
): Promise<DirectFile> => post(path, 'file', type, { header })

/** Uploads a document, and tells `UploadOverlay` the progress. */
export async function uploadAttachment(path: string, type: UploadType): Promise<string> {
  const onProgress = useStore().setUploadSchedule
  onProgress(0)
  return (await post(path, 'file[]', type, { onProgress })).path
}
