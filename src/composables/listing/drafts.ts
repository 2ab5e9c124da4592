/** The drafts of the entry form, which the server keeps. */
import type { Ref } from 'vue'
import { commonEditHouse, commonGetHouse, commonGetHouseList, commonSaveHouse } from '@/api/room'
import { busy } from '@/composables/busy'
import { useLeave } from '@/composables/leave'
import type { ListingForm } from '@/model/listingEntry'
import { modal } from '@/platform/dialogs'
import { back, currentPage, usePage } from '@/platform/pages'

/** The latest is the last. */
export const readDrafts = async () => (await commonGetHouseList()).data.filter((draft) => draft !== null)

export function useDrafts(values: Ref<ListingForm | undefined>) {
  const page = usePage()
  const leave = useLeave()

  const open = (key: string) =>
    busy('导入中', async () => {
      const { data } = await commonGetHouse({ key })
      values.value = { LRLX: '住宅', JYLX: '出售', ...data }
    })

  async function offerLatest() {
    const latest = (await readDrafts().catch(() => [])).at(-1)
    if (!latest || currentPage() !== page) return
    if ((await modal({ title: '草稿', content: '是否确认导入最新保存的房源数据？' })).confirm) await open(latest.key)
  }

  async function save() {
    const data = values.value!
    const send = () => (data.key ? commonEditHouse({ data, key: data.key }) : commonSaveHouse({ data }))
    if (await busy('保存中', send, { done: '保存成功' }))
      leave(() => back(1, { success: () => currentPage()?.ops.reload?.() }))
  }

  return { open, offerLatest, save }
}
