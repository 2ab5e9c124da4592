import { uploadFile } from '@/api/upload'
import { ownId } from '@/composables/account/self'
import { permissionAuthCheck } from '@/composables/permission'
import { pickVideo, videoCover } from '@/platform/pickers'

export const storeVideo = async (path: string) => (await uploadFile({ filelist: [path], type: 'news' })).data[0]!.path

const stored: Record<string, string> = {}
/** Uploads the video file at `path`, and returns its key. `film` identifies the file by its name, size and date: if the
 *  user chooses the same file again, it isn't uploaded again. */
export const storeFilm = async (film: string, path: string) => (stored[`${ownId()} ${film}`] ??= await storeVideo(path))

export const pickOneVideo = () => pickVideo({ compressed: true }).catch(permissionAuthCheck)
export const storeCover = async (video: string) => storeVideo((await videoCover(video)).path)
