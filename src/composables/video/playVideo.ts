import { push } from '@/platform/pages'

/** Plays one video on a page of its own. */
export const playVideo = (src: string) => push({ path: '/pages/redact/article/viewVideo', query: { src } })
