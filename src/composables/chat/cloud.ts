/** The app's one client of the IM cloud, and functions that open its chats. */
import { ref } from 'vue'
import { uploadFile } from '@/api/upload'
import { ownId } from '@/composables/account/self'
import type { Id } from '@/model/answer'
import type { GroupChat } from '@/model/message'
import { bus } from '@/platform/bus'
import { createImClient } from '@/platform/im/client'
import { callService } from '@/platform/local'
import { onShow, push } from '@/platform/pages'
import { connectingSession, storedImIdentity } from '@/store/session'
import { unsentOnCloud } from '@/store/unsent'
import { unsentFiles } from '@/store/unsentFiles'
import { findUserById } from '@/tables/imDirectory'
import { chatFileAddress } from '@/utils/chatContent'

export const im = createImClient({
  account() {
    const [identity, session] = [storedImIdentity(), connectingSession()]
    return identity && session && { ...identity, id: String(identity.uuid), token: session.token }
  },
  upload: async (path) => (await uploadFile({ filelist: [path], type: 'chat' })).data[0]!.path,
  addressOf: chatFileAddress,
  kept: unsentOnCloud,
  keptFiles: unsentFiles,
})
let resets = 0
bus.on('identityChange', () => {
  resets++
  im.reset()
})

/** Returns the Vue `key` for a chat page's content. It changes with each login to the IM cloud, so that Vue creates the
 *  content anew. Otherwise the next user could see the previous user's chats. */
export function useCloudLoginKey() {
  const read = () => `${storedImIdentity()?.uuid ?? ownId()} ${resets}`
  const user = ref(read())
  onShow(() => (user.value = read()))
  return user
}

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

// The query contains a whole record and its id. The page's address shows only the id, which is enough to open the chat
// from a copied address.
export const openPrivateChat = ({ uuid, name, avatar }: Partner) =>
  push({ path: '/pages/IM/chat/privateChat/privateChat', query: { to: uuid, data: { uuid, name, avatar } } })
export const openGroupChat = (group: GroupChat) =>
  push({ path: '/pages/IM/chat/groupChat/groupChat', query: { to: group, uuid: group.uuid } })
