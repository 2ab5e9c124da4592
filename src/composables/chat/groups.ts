import { editgroup, groupChatInterface } from '@/api/user'
import type { GroupChat } from '@/model/message'
import { listOf, record, text, useQuery } from '../query'

/** Nothing for a group that is gone, or that the user is not in. */
export const readGroup = async (uuid: string): Promise<GroupChat | undefined> =>
  uuid ? (await groupChatInterface({ uuid })).list[0] : undefined

/** Also after a reload, or a way back, to a group that its user has left. */
export const NO_GROUP = '群聊已解散，或你已不在群中'

export const memberIds = ({ userList }: GroupChat): string[] => listOf(text)(userList)

type Change = { userList: string[] } | Pick<GroupChat, 'name' | 'avatar'>

/** The server takes all members at once, and name and picture together: `change` makes them from the group as it is by
 *  now, or as it was `loaded` when it is gone. */
export async function editGroup(loaded: GroupChat, change: (now: GroupChat) => Change): Promise<void> {
  const now = (await readGroup(loaded.uuid)) ?? loaded
  const changes = change(now)
  await editgroup({
    imid: now.id,
    ...('userList' in changes ? { userList: JSON.stringify(changes.userList) } : changes),
  })
}

/** The group that a page was opened for: by its summary or, after a reload, by its plain id. */
export function useGroupId(): string {
  const { data, uuid } = useQuery({ data: record, uuid: text })
  return text(data.uuid) || uuid
}

/** How the pages of a group's settings name it to each other. */
export const groupQuery = ({ uuid, name, id, avatar }: GroupChat) => ({ uuid, data: { uuid, name, id, avatar } })
