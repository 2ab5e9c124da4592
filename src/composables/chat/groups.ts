import { editgroup, groupChatInterface } from '@/api/user'
import type { GroupChat } from '@/model/message'
import { listOf, record, text, useQuery } from '../query'

/** Undefined if the group is gone or the user isn't in it. */
export const readGroup = async (uuid: string): Promise<GroupChat | undefined> =>
  uuid ? (await groupChatInterface({ uuid })).list[0] : undefined

export const NO_GROUP = '群聊已解散，或你已不在群中'

export const memberIds = ({ userList }: GroupChat): string[] => listOf(text)(userList)

type Change = { userList: string[] } | Pick<GroupChat, 'name' | 'avatar'>

/** `change` gets the group as it is now. */
export async function editGroup(loaded: GroupChat, change: (now: GroupChat) => Change): Promise<void> {
  const now = (await readGroup(loaded.uuid)) ?? loaded
  const changes = change(now)
  await editgroup({
    imid: now.id,
    ...('userList' in changes ? { userList: JSON.stringify(changes.userList) } : changes),
  })
}

export function useGroupId(): string {
  const { data, uuid } = useQuery({ data: record, uuid: text })
  return text(data.uuid) || uuid
}

export const groupQuery = ({ uuid, name, id, avatar }: GroupChat) => ({ uuid, data: { uuid, name, id, avatar } })
