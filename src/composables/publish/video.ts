/** A video on its way from the picker into the object store. */
import { uploadFile } from '@/api/upload'
import { permissionAuthCheck } from '@/composables/permission'
import { pickVideo, videoCover } from '@/platform/pickers'

export const storeVideo = async (path: string) => (await uploadFile({ filelist: [path], type: 'news' })).data[0]!.path

export const pickOneVideo = () => pickVideo({ compressed: true }).catch(permissionAuthCheck)
/** The key of a frame of the video. */
export const storeCover = async (video: string) => storeVideo((await videoCover(video)).path)
