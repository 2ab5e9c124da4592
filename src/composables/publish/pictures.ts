/** Picks and uploads the pictures of a post. */
import { uploadFile, type UploadType } from '@/api/upload'
import { permissionAuthCheck } from '@/composables/permission'
import { currentPage, type PageMoves } from '@/platform/pages'
import { pickImages } from '@/platform/pickers'
import { PICTURE_MENU, previewImages } from '@/platform/preview'
import { useStore } from '@/store'
import { ShowToast } from '@/platform/dialogs'
import { isOn } from '@/utils/flags'
import { formatImage } from '@/utils/image'
import { watermarkSuffix } from '@/utils/watermark'

export const PHOTO_EXTENSIONS = ['.jpg', '.jpeg', '.png', '.gif']
const PICTURES = [...PHOTO_EXTENSIONS, '.svg']
export const PICTURE_FAILED = '上传图片失败，请稍后在试一下'

interface PictureUpload {
  folder: UploadType
  /** The loading note during the upload. */
  title: string
  failure?: string
}
export interface PictureChoice extends PictureUpload {
  count: number
  extensions?: string[]
}

/** Uploads pictures and returns their keys. If the user wants a watermark, a suffix to each key asks the image host for
 *  it. */
export async function uploadPictures(filelist: string[], type: UploadType): Promise<string[]> {
  const { data } = await uploadFile({ filelist, type })
  const me = useStore().user.userinfo
  const suffix = me && isOn(me.watermark) ? watermarkSuffix(me.nickname) : ''
  return data.map(({ path }) => path + suffix)
}

/** Returns the keys of the pictures that could be stored: the others may be unreadable, or the connection lost. */
export async function storePictures(
  page: PageMoves,
  paths: string[],
  { folder, title, failure = PICTURE_FAILED }: PictureUpload,
) {
  const ended = page.showBusy(title)
  const keys: string[] = []
  for (const path of paths)
    try {
      keys.push(...(await uploadPictures([path], folder)))
    } catch (reason) {
      // A text is the store's reason to refuse this picture. Any other failure would meet the next ones, too.
      if (typeof reason !== 'string') break
    }
  ended()
  if (keys.length < paths.length) ShowToast(failure)
  return keys
}

export const pickPictures = async (count: number, extensions = PICTURES) =>
  (await pickImages({ count, extensions }).catch(permissionAuthCheck))?.files ?? []

export async function choosePictures(choice: PictureChoice): Promise<string[]> {
  const page = currentPage()!
  const paths = (await pickPictures(choice.count, choice.extensions)).map(({ path }) => path)
  return paths.length ? storePictures(page, paths, choice) : []
}

export const showPictures = (keys: string[], current = 0) =>
  previewImages({ urls: keys.map(formatImage), current, longPress: PICTURE_MENU })
