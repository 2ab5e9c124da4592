/** What readers say about a project. */
import { QUIET } from '@/api/client'
import { newProjectCommentList, questionList } from '@/api/room'
import { useLoad } from '@/composables/load'
import type { Id } from '@/model/answer'

// Readers can also ask questions and like reviews on other pages. So both lists load again when the reader comes back.
const everyShow = true

export const useQuestions = (project: Id) =>
  useLoad(() => project && questionList({ sale_center_id: project }).then(({ data }) => data), { everyShow })

/** Call this in the page's setup, so that the reviews load together with the project. Reviews that appear later than
 *  the project would push down what the reader is about to tap. */
export const useReviewsAndQuestions = (project: Id) => ({
  reviews: useLoad(() => project && newProjectCommentList({ new_project_id: project }, QUIET), {
    everyShow,
    failureText: true,
  }),
  questions: useQuestions(project),
})

export type ReviewsAndQuestions = ReturnType<typeof useReviewsAndQuestions>
