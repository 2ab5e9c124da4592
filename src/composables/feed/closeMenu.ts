/** The menu behind the cross of a feed entry: not interested, block the author, or report. */
import { ref, type Ref } from 'vue'
import { infoReport, infoUninterested } from '@/api/lookup'
import { closeChoice, closeTargetOf, type CloseTarget, type Entry } from '@/model/feed'
import { behaviour } from '@/model/tracking'
import { usePage } from '@/platform/pages'
import { PlatformError } from '@/platform/failure'
import { ShowToast } from '@/platform/dialogs'
import { Viflogin } from '@/store/login'
import { sameId } from '@/utils/sameId'
import { block, removeDropped } from './blockAuthor'
import { reportBehaviour } from './tracking'

export interface CloseMenu<T extends Entry = Entry> {
  /** Whether the menu is open. Undefined until the first use, so that the menu's code is loaded only then. */
  show: Ref<boolean | undefined>
  /** A tap on an entry's cross. */
  ask(entry: T): void
  /** For a list with one menu for all entries: carries out the user's choice for the entry whose cross was tapped last.
   *  `code` is the number of the choice, see `closeChoice`. In a report, `title` is the reason. */
  operation(code: number, title?: string): Promise<void>
  /** For a list in which each entry has its own menu: carries out the user's choice for the entry `target`. */
  run(target: CloseTarget, code: number, title?: string): Promise<void>
}

function send({ kind, key, author }: CloseTarget, code: number, title: string) {
  if (code === closeChoice.block) return block(author!)
  const item = { news_type: kind, news_id: key }
  return code === closeChoice.dislike ? infoUninterested(item) : infoReport({ ...item, report_desc: title })
}

export function useCloseMenu<T extends Entry>(list: Ref<T[]>): CloseMenu<T> {
  const { inUse, showBusy } = usePage()
  const show = ref<boolean>()
  let asked: CloseTarget | undefined
  removeDropped(list)

  async function run(target: CloseTarget, code: number, title = '') {
    const blocks = code === closeChoice.block
    if (blocks && !target.author) return ShowToast('该作者已匿名，无法拉黑')
    try {
      await send(target, code, title).finally(showBusy('加载中'))
    } catch (failure) {
      if (failure instanceof PlatformError) ShowToast(failure.message)
      return
    }
    if (!blocks) reportBehaviour(target.id, behaviour.dislike)
    list.value = list.value.filter((entry) => {
      const { kind, key } = closeTargetOf(entry) ?? {}
      return kind !== target.kind || !sameId(key, target.key)
    })
    if (inUse()) ShowToast(blocks ? '可在“我的-设置-隐私设置”中解除' : '将减少推荐类似内容')
  }

  return {
    show,
    ask(entry) {
      const target = closeTargetOf(entry)
      if (!target || !Viflogin()) return
      asked = target
      show.value = true
    },
    operation: async (code, title) => {
      if (asked) await run(asked, code, title)
    },
    run,
  }
}
