/** What readers say about a project. */
import { QUIET } from '@/api/client'
import { newProjectCommentList, questionList } from '@/api/room'
import { useLoad } from '@/composables/load'
import type { Id } from '@/model/answer'

// On the pages of all reviews and questions readers like and ask, too.
const everyShow = true

export const useQuestions = (project: Id) =>
  useLoad(() => project && questionList({ sale_center_id: project }).then(({ data }) => data), { everyShow })

/** Ask for it together with the project: what comes later pushes the page down under its reader's finger. */
export const useTalk = (project: Id) => ({
  reviews: useLoad(() => project && newProjectCommentList({ new_project_id: project }, QUIET), { everyShow }),
  questions: useQuestions(project),
})

export type Talk = ReturnType<typeof useTalk>
