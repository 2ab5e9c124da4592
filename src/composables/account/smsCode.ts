import { computed, onScopeDispose, ref, type Ref } from 'vue'
import type { SmsArg } from '@/api/arguments'
import { sendSms } from '@/api/login'
import type { Done } from '@/model/answer'
import { currentPage } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import { NO_CONNECTION } from '@/platform/failure'
import { failureText, smsLimit, troubleOf } from '@/utils/answers'

export interface SmsOptions {
  /** The purpose of the code, or the operation that sends it. */
  type: SmsArg['type'] | ((phone: string) => Promise<Done>)
  /** Whether the countdown goes on if the server reports a sending limit. After any other failure it stops. */
  runOnAtLimit?: boolean
  /** The message if the answer reports no success. */
  refusedText?: string
  /** Returns the text to show after a failed request. `limit` is the default text if the user has requested too many
   *  codes, and empty after any other failure. */
  failedText?(limit: string): string
}

/** Counts down the minute until the user can ask for another code. */
export function useCodeCountdown(sentAt = ref(0)) {
  const now = ref(Date.now())
  const timer = setInterval(() => (now.value = Date.now()), 1000)
  onScopeDispose(() => clearInterval(timer))

  const second = computed(() => Math.max(0, Math.ceil(60 - (now.value - sentAt.value) / 1000)))
  const counting = computed(() => second.value > 0)
  const codeText = computed(() => (counting.value ? `${second.value}s` : '获取验证码'))
  const start = () => void (sentAt.value = now.value = Date.now())
  const stop = () => void (sentAt.value = 0)
  return { second, counting, codeText, start, stop }
}

export function useSmsCode(
  {
    type,
    runOnAtLimit = false,
    refusedText = '发送验证码失败,请稍后再试',
    failedText = (limit) => limit || '网络错误,请稍后再试!',
  }: SmsOptions,
  sentAt: Ref<number>,
) {
  const { second, counting, codeText, start, stop } = useCodeCountdown(sentAt)

  async function getCode(phone: string): Promise<void> {
    if (counting.value) return ShowToast(`${second.value}之后再试`)
    const { say } = currentPage()!
    start()
    try {
      const { message, code } = await (typeof type === 'function' ? type(phone) : sendSms({ phone, type }))
      if (message === 'success' || code === 200) return say('验证码发送成功')
      ShowToast(refusedText)
    } catch (failure) {
      const limit = smsLimit(failureText(failure)) ?? ''
      const text = failedText(limit) || (troubleOf(failure).offline ? NO_CONNECTION : '')
      if (text) ShowToast(text)
      if (limit && runOnAtLimit) return
    }
    stop()
  }

  return { getCode, counting, codeText }
}
