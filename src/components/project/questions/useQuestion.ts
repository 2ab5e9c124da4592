import { questionDetail } from '@/api/room'
import { useLoad } from '@/composables/load'
import { text, useQuery } from '@/composables/query'

export function useQuestion() {
  const { id } = useQuery({ id: text })
  return useLoad(() => id && questionDetail({ question_id: id }).then(({ data }) => data))
}
