/** The menu that opens when the user taps × on an entry of `PropertyMarket`: not interested, block the author, or
 *  report. */
import type { Ref } from 'vue'
import { homeReport, uninterested } from '@/api/news'
import { actionSheet, modal, ShowToast } from '@/platform/dialogs'
import { storedSession } from '@/store/session'
import { Viflogin } from '@/store/login'
import { blockWriterOf } from './blockAuthor'
import { entryKey, type FeedItem } from '@/model/feed'
import { usePage } from '@/platform/pages'

const choose = async (items: string[]) => items[(await actionSheet({ items })).index]!

async function report(uuid: string) {
  const reason = await choose(['违法信息', '侵权剽窃', '造谣传谣', '内容不实'])
  const { phone = '', nickname = '' } = storedSession()?.userinfo ?? {}
  const about = { report_reason1: reason, report_reason2: '', report_desc: '' }
  return () => homeReport({ new: uuid, ...about, report_phone: phone, report_user: nickname })
}

async function block(uuid: string) {
  const { confirm } = await modal({ title: '确认拉黑该用户？' })
  return confirm ? () => blockWriterOf(uuid) : undefined
}

const acts = {
  不感兴趣: async (uuid: string) => () => uninterested({ new: uuid }),
  拉黑作者: block,
  举报: report,
}

export function useBriefCloseMenu(list: Ref<FeedItem[]>) {
  const { say } = usePage()
  return async (item: FeedItem) => {
    const { uuid } = item
    if (!uuid || !Viflogin()) return
    let failure = ''
    try {
      const chosen = (await choose(Object.keys(acts))) as keyof typeof acts
      const send = await acts[chosen](uuid)
      if (!send) return
      failure = chosen === '不感兴趣' ? '不感兴趣失败' : '网络错误请重试'
      await send()
    } catch {
      if (failure) ShowToast(failure) // `failure` is empty when the reader has closed a sheet without a choice
      return
    }
    list.value = list.value.filter((row) => entryKey(row) !== entryKey(item))
    say('将减少推荐类似内容')
  }
}
