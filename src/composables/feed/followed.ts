import { ref, watch, type Ref } from 'vue'
import type { Id } from '@/model/answer'
import { useBus } from '@/platform/bus'
import { sameId } from '@/utils/sameId'

/** Whether the reader follows a person. The value comes from the record, and changes with the events `followSuccess`
 *  and `followCancel`, which other pages emit, too. */
export function useFollowed(author: () => Id, recorded: () => boolean): Ref<boolean> {
  const followed = ref(false)
  watch(recorded, (on) => (followed.value = on), { immediate: true })
  const hear = (on: boolean) => (changed?: { uid?: Id }) => {
    if (sameId(changed?.uid, author())) followed.value = on
  }
  useBus('followSuccess', hear(true))
  useBus('followCancel', hear(false))
  return followed
}
