/** What readers say about a project. */
import { QUIET } from '@/api/client'
import { newProjectCommentList, questionList } from '@/api/room'
import { useLoad } from '@/composables/load'
import type { Id } from '@/model/answer'

// Readers can also like and ask on the pages of all reviews and questions, so this reloads after them.
const everyShow = true

export const useQuestions = (project: Id) =>
  useLoad(() => project && questionList({ sale_center_id: project }).then(({ data }) => data), { everyShow })

/** Load it together with the project. Later it would push the page down while the reader taps. */
export const useReviewsAndQuestions = (project: Id) => ({
  reviews: useLoad(() => project && newProjectCommentList({ new_project_id: project }, QUIET), { everyShow }),
  questions: useQuestions(project),
})

export type ReviewsAndQuestions = ReturnType<typeof useReviewsAndQuestions>
