import type { Answer } from '@/model/answer'
import type { AssistantFigures } from '@/model/creator'
import { get } from './endpoint'

type Figures = Answer<AssistantFigures>

/** The figures for each tab of the page 数据助理. */
export const getServerData = {
  // '' all works, 0 micro-posts, 1 articles, 2 videos, 3 questions and answers.
  opus: get.path<'' | 0 | 1 | 2 | 3, Figures>('/data/news/:{value}'),
  fans: get.path<void, Figures>('/data/fans'),
  circleWord: get.path<void, Figures>('/data/fans'),
  circleFriend: get.path<void, Figures>('/data/fans'),
}
