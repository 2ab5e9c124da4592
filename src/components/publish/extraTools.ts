import { useTemplateRef } from 'vue'
import IconMention from '~icons/tabler/at'
import IconVote from '~icons/tabler/chart-bar'
import IconTopic from '~icons/tabler/hash'
import IconLink from '~icons/tabler/link'
import IconAttach from '~icons/tabler/paperclip'
import type { Attachments } from './attachments'
import type ExtrasBlock from './ExtrasBlock.vue'
import type { Tool } from './tool'

/** Toolbar buttons that open the sheets of the `ExtrasBlock` with the ref "extras", and one that adds documents. */
export function useExtraTools() {
  const block = useTemplateRef<InstanceType<typeof ExtrasBlock>>('extras')
  return {
    mention: { name: '提到', icon: IconMention, run: () => block.value!.open('mention') },
    topic: { name: '话题', icon: IconTopic, run: () => block.value!.open('topic') },
    link: { name: '链接', icon: IconLink, run: () => block.value!.open('link') },
    vote: { name: '投票', icon: IconVote, run: () => block.value!.open('vote') },
    attach: (documents: Attachments): Tool => ({ name: '附件', icon: IconAttach, run: documents.pick }),
  }
}
