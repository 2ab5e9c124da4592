/** Picking, cropping and uploading one picture, such as the user's avatar or a circle's. */
import { uploadFile } from '@/api/upload'
import { useredit } from '@/api/user'
import { accepted } from '@/composables/action'
import { permissionAuthCheck } from '@/composables/permission'
import { currentPage } from '@/platform/pages'
import { pickImages, type Crop } from '@/platform/pickers'
import { ShowToast } from '@/platform/dialogs'
import { formatImage } from '@/utils/image'
import { changeUserInfo } from './account'

const fromAlbum: Parameters<typeof pickImages>[0] = {
  sources: ['album'],
  extensions: ['.jpg', '.jpeg', '.png', '.gif', '.svg'],
}

/** The picture that was picked last for each `use`, such as the background. */
const latest = new Map<string, object>()

/** Lets the user pick and crop a picture, uploads it and returns its address. Returns an empty text if no picture is
 *  picked, if the upload fails, or if the user has picked another picture for the same `use` meanwhile. */
export async function uploadCropped(use: string, crop: Crop, choice = fromAlbum): Promise<string> {
  const page = currentPage()!
  const picked = await pickImages({ ...choice, count: 1, crop }).catch(permissionAuthCheck)
  if (!picked) return ''
  latest.set(use, picked)
  try {
    const { data } = await uploadFile({ filelist: picked.paths, type: 'circle' }).finally(page.showBusy('上传图片中'))
    if (latest.get(use) !== picked) return ''
    page.say('上传图片成功')
    return formatImage(data[0]?.path)
  } catch {
    ShowToast('上传图片失败，请稍后在试一下')
    return ''
  }
}

export async function changeBackground(): Promise<void> {
  const background = await uploadCropped('background', { width: 750, height: 540 })
  if (background) await accepted(() => changeUserInfo({ background }, () => useredit({ background })))
}
