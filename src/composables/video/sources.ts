/** Loads the video that a video page opens with, and the videos that follow it. */
import { homePage, homePage1, particulars, particulars3 } from '@/api/news'
import type { Id } from '@/model/answer'
import type { NewsItem } from '@/model/news'
import { fromNews, fromRecommended, type Video } from '@/model/video'
import { itemOf } from '@/utils/answers'

export async function readVideo(uuid: string, newsId?: Id): Promise<Video | undefined> {
  if (newsId) {
    const item = (await particulars3({ newsId })).data?.data
    return item?.uuid ? fromRecommended(item) : undefined
  }
  const item = uuid ? itemOf<NewsItem>(await particulars({ new: uuid })) : undefined
  return item && fromNews(item)
}

/** Each call returns the next videos. An empty list means the end. */
export type NextVideos = () => Promise<Video[]>

const newsPage = async (page: number) => ((await homePage({ type: 'video', page })).data ?? []).map(fromNews)

export function latestVideos(): NextVideos {
  let page = 1
  return async () => {
    const videos = await newsPage(page)
    if (videos.length) page++
    return videos
  }
}

export function repeatedVideos(): NextVideos {
  let videos: Video[] | undefined
  return async () => (videos ??= await newsPage(1))
}

/** Loads random pages of the recommended videos. The server doesn't say how many pages there are. If a page is empty,
 *  all later ones are empty, too, so only earlier pages are tried from then on. */
export function randomVideos(): NextVideos {
  let last = 100
  return async () => {
    while (last > 0) {
      const page = Math.floor(Math.random() * last) + 1
      const videos = (await homePage1({ page })).data?.data?.recommend ?? []
      if (videos.length) return videos.map(fromRecommended)
      last = page - 1
    }
    return []
  }
}
