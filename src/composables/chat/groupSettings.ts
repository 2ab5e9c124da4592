/** A group with its members. Every member can change the group's name and picture. The owner can dissolve the group,
 *  and all other members can leave it. */
import { computed } from 'vue'
import { searchUserId } from '@/api/user'
import { LONGEST_GROUP_NAME, type GroupChat } from '@/model/message'
import { modal, ShowToast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { lengthOf } from '@/utils/written'
import { uploadCropped } from '../account/pictures'
import { isOwnId } from '../account/self'
import { useAct } from '../action'
import { useLoad } from '../load'
import { editGroup, memberIds, readGroup } from './groups'

const FAILED = '修改失败，请稍后再试！'

const lookUp = (byid: string) =>
  searchUserId({ byid }).then(
    ({ list }) => list.slice(0, 1),
    () => [],
  )

export function useGroupSettings(uuid: string) {
  const act = useAct()
  const { back } = usePage()
  const load = useLoad(
    async () => {
      const group = await readGroup(uuid)
      return group && { ...group, members: (await Promise.all(memberIds(group).map(lookUp))).flat() }
    },
    { everyShow: true },
  )
  const group = load.data
  const isOwner = computed(() => isOwnId(group.value?.user_id))

  async function save(change: { name: string } | { avatar: string }): Promise<boolean> {
    const [of] = Object.keys(change)
    const edit = () => editGroup(group.value!, ({ name, avatar }) => ({ name, avatar, ...change }))
    const done = await act(edit, { of, done: '修改成功', failed: FAILED })
    void load.reload()
    return done === true
  }

  function rename(name: string) {
    if (lengthOf(name) <= LONGEST_GROUP_NAME) return save({ name })
    ShowToast(`群聊名称超过${LONGEST_GROUP_NAME}个字符！`)
    return false
  }

  async function changePicture() {
    const avatar = await uploadCropped(`group ${uuid}`, { width: 100, height: 100 })
    if (avatar) await save({ avatar })
  }

  async function leave() {
    const [content, success, failure] = isOwner.value
      ? ['你确定要解散群聊吗?', '解散成功', FAILED]
      : ['你确定要退出群聊吗?', '退出成功', '退出失败，请稍后再试！']
    if (!(await modal({ title: '温馨提示', content })).confirm) return
    const othersIn = (now: GroupChat) => memberIds(now).filter((id) => !isOwnId(id))
    const edit = () => editGroup(group.value!, (now) => ({ userList: isOwner.value ? [] : othersIn(now) }))
    const done = await act(edit, { busy: '提交中', done: success, failed: failure })
    // Also closes the group's chat, which lies below.
    if (done) await back(2)
    else if (done === false) await load.reload()
  }

  return { load, isOwner, rename, changePicture, leave }
}
