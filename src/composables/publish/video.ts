import { uploadFile } from '@/api/upload'
import { ownId } from '@/composables/account/self'
import { permissionAuthCheck } from '@/composables/permission'
import { pickVideo, videoCover } from '@/platform/pickers'

export const storeVideo = async (path: string) => (await uploadFile({ filelist: [path], type: 'news' })).data[0]!.path

const stored: Record<string, string> = {}
/** Like `storeVideo`, but doesn't upload the same file again. */
export const storeVideoOnce = async (fileId: string, path: string) =>
  (stored[`${ownId()} ${fileId}`] ??= await storeVideo(path))

export const pickOneVideo = () => pickVideo().catch(permissionAuthCheck)
export const storeCover = async (video: string) => storeVideo((await videoCover(video)).path)
