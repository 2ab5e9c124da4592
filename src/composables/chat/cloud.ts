/** The app's one client of the IM cloud, and the ways into its chats. */
import { ref } from 'vue'
import { uploadFile } from '@/api/upload'
import { ownId } from '@/composables/account/self'
import type { Id } from '@/model/answer'
import type { GroupChat } from '@/model/message'
import { bus } from '@/platform/bus'
import { createImClient } from '@/platform/im/client'
import { callService } from '@/platform/local'
import { onShow, push } from '@/platform/pages'
import { connectingSession, storedIdentity } from '@/store/session'
import { unsentOnCloud } from '@/store/unsent'
import { unsentFiles } from '@/store/unsentFiles'
import { findUserById } from '@/tables/imDirectory'
import { chatFile } from '@/utils/chatContent'

export const im = createImClient({
  account() {
    const [identity, session] = [storedIdentity(), connectingSession()]
    return identity && session && { ...identity, id: String(identity.uuid), token: session.token }
  },
  upload: async (path) => (await uploadFile({ filelist: [path], type: 'chat' })).data[0]!.path,
  addressOf: chatFile,
  kept: unsentOnCloud,
  keptFiles: unsentFiles,
})
let resets = 0
bus.on('identityChange', () => {
  resets++
  im.reset()
})

/** Who is signed in, as of the page's last showing. The key of what a page shows of the cloud: whoever signs in above it
 *  finds nothing of another's there, and writes in no other name. After a new login of the same person all is read anew,
 *  for the client has forgotten what it showed and missed what came. */
export function useCloudUser() {
  const read = () => `${storedIdentity()?.uuid ?? ownId()} ${resets}`
  const user = ref(read())
  onShow(() => (user.value = read()))
  return user
}

/** The directory's user with this account and password; the back end checks them. */
export async function findUser(username: string, password: string) {
  const { known } = await callService<{ known: boolean }>('im/login', { username, password })
  return known ? findUserById(username) : undefined
}

/** The peer of a private chat, or a group. */
export interface Partner {
  uuid: Id
  name: string
  avatar: string
}

// A reload drops the records of a query: the plain id travels beside them.
export const openPrivateChat = ({ uuid, name, avatar }: Partner) =>
  push({ path: '/pages/IM/chat/privateChat/privateChat', query: { to: uuid, data: { uuid, name, avatar } } })
export const openGroupChat = (group: GroupChat) =>
  push({ path: '/pages/IM/chat/groupChat/groupChat', query: { to: group, uuid: group.uuid } })
