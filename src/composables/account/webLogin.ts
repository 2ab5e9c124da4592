import { scanAppUserLogin } from '@/api/lookup'
import { scanCode } from '@/platform/codes'
import { modal, ShowToast } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'
import { settings } from '@/settings'
import { failureText } from '@/utils/answers'
import { Viflogin } from '@/store/login'

/** The login code from the QR code that the website shows. Undefined for the text of any other QR code. */
export function webLoginCode(text: string): string | undefined {
  if (!URL.canParse(text)) return undefined
  const [shown, own] = [new URL(text), new URL(settings.webHost)]
  if (shown.origin !== own.origin || shown.pathname !== own.pathname) return undefined
  return shown.searchParams.get('qrCode') ?? undefined
}

export async function scanWebLogin(): Promise<void> {
  if (!Viflogin()) return
  const { say } = currentPage()!
  const scanned = await scanCode().catch(() => undefined)
  if (!scanned) return
  const code = scanned.type === 'QR_CODE' ? webLoginCode(scanned.text) : undefined
  if (code === undefined) return ShowToast('无效信息')
  const content = '显示二维码的设备将登录你的账号。如果不是你本人操作，请取消。'
  if (!code || !(await modal({ title: '确认登录网页版？', content })).confirm) return
  try {
    await scanAppUserLogin({ code })
    say('扫码成功', 'success')
  } catch (failure) {
    const text = failureText(failure)
    if (text) ShowToast(text)
  }
}
