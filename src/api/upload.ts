/** Files into the app's object store. Records keep only the keys that this answers. */
import type { PlatformError } from '@/platform/failure'
import { extensionOf, localFile } from '@/platform/localFiles'
import { putObject, REFUSED } from '@/platform/upload'
import { settings } from '@/settings'
import { useStore } from '@/store'
import { storedSession } from '@/store/session'

/** The folder below the user's own. */
export type UploadType = 'room' | 'house' | 'news' | 'circle' | 'user' | 'chat'

async function newKey(path: string, type: UploadType): Promise<string> {
  const file = await localFile(path)
  const extension = extensionOf(file.name, file.type)
  const random = Math.random().toString(36).slice(3, 20)
  return `${storedSession()?.userinfo.id ?? 0}/${type}/${random}${Date.now()}${extension && `.${extension}`}`
}

async function uploadOne(path: string, type: UploadType): Promise<{ path: string }> {
  const key = await newKey(path, type)
  const { bucket, storeEndpoint: endPoint, webHost } = settings
  let fraction = 0
  try {
    await putObject({
      stsServer: `${webHost}/sts-server/sts.php`,
      endPoint,
      bucket,
      key,
      path,
      onProgress(sent, total) {
        if (!sent || !total || sent / total === fraction) return
        fraction = sent / total
        useStore().setUploadSchedule(Math.trunc(fraction * 100))
      },
    })
  } catch (failure) {
    const { code, message } = failure as PlatformError
    throw code === REFUSED ? message : failure
  }
  return { path: key }
}

/** Sends the files one after another; the first failure ends it, with a text or the failure's record. */
export async function uploadFile({ filelist, type }: { filelist: string[]; type: UploadType }) {
  const data: { path: string }[] = []
  for (const path of filelist) data.push(await uploadOne(path, type))
  return { data }
}
