import { uploadFile } from '@/api/upload'
import { permissionAuthCheck } from '@/composables/permission'
import { pickVideo, videoCover } from '@/platform/pickers'

export const storeVideo = async (path: string) => (await uploadFile({ filelist: [path], type: 'news' })).data[0]!.path

export const pickOneVideo = () => pickVideo({ compressed: true }).catch(permissionAuthCheck)
/** Stores a frame of the video as its cover. Returns the key. */
export const storeCover = async (video: string) => storeVideo((await videoCover(video)).path)
