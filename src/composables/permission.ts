import { modal } from '@/platform/dialogs'
import { isCancel, type PlatformError } from '@/platform/failure'
import { openPermissionSettings } from '@/platform/permissions'

/** Opens a dialog that leads to the phone's settings, after every failure except a cancellation by the user. */
export async function permissionAuthCheck(failure: PlatformError): Promise<void> {
  if (isCancel(failure)) return
  const { errMsg = '', code } = failure
  const refused = errMsg.includes('No Permission')
  let content = refused ? '未打开权限,请前往设置查看' : ''
  if (code === 2 && errMsg.includes('No microphone')) content = '未打开麦克风权限,请前往设置查看'
  if ((code === 2 && errMsg.includes('No filming')) || (code === 11 && refused))
    content = '未打开相机权限,请前往设置查看'
  if (code === 12 && refused) content = '未打开相册权限,请前往设置查看'
  const { confirm } = await modal({ title: '提示', content })
  if (confirm) openPermissionSettings()
}
