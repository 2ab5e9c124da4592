/** The conversations of the IM cloud, kept up to date, and the sound and banner for unread messages. */
import { vibrateLong } from '@/platform/device'
import type { ImContent } from '@/platform/im/records'
import { currentPage, usePage } from '@/platform/pages'
import { notify } from '@/platform/push'
import { playSound } from '@/platform/sound'
import { storedImIdentity } from '@/store/session'
import { findGroups } from '@/tables/imDirectory'
import { useLoad } from '../load'
import { im } from './cloud'

function showBanner({ conversations, unreadTotal }: ImContent) {
  // Pinned conversations come first, so the newest one has to be looked for.
  const [newest] = conversations
    .filter(({ unread }) => unread)
    .toSorted((a, b) => b.lastMessage.timestamp - a.lastMessage.timestamp)
  const path = newest?.userId
    ? `/pages/IM/chat/privateChat/privateChat?to=${newest.userId}`
    : newest && `/pages/IM/chat/groupChat/groupChat?uuid=${newest.groupId}`
  notify({ title: `你收到${unreadTotal}条消息`, payload: { path } })
}

export function useHostedConversations(counted: (unreadTotal: number) => void, isListed: () => boolean) {
  const identity = storedImIdentity()
  const page = usePage()
  const isInView = () => !document.hidden && currentPage() === page && isListed()

  function render(content: ImContent) {
    counted(content.unreadTotal)
    if (content.unreadTotal) {
      if (!isInView()) showBanner(content)
      vibrateLong()
      playSound('/static/vido/y781.wav')
    }
    return content.conversations
  }

  if (identity && im.status() === 'disconnected') {
    im.connect()
    im.subscribeGroups(findGroups(identity).map(({ uuid }) => uuid)).catch(() => {})
  }
  const load = useLoad(() => identity && im.latestConversations().then(render))
  im.on('conversations', (content) => {
    load.data.value = render(content)
    load.state.value = content.conversations.length ? 'shown' : 'empty'
  })
  im.on('connected', () => load.state.value === 'failed' && void load.reload())
  return load
}
