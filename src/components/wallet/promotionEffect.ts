import type { OrderedContent } from '@/model/money'

export const effectOf = (content?: OrderedContent) => ({
  热度值: content?.popularity ?? 0,
  阅读量: content?.visits ?? 0,
  点赞量: content?.like_count ?? 0,
  收藏量: content?.collection_number ?? 0,
})
