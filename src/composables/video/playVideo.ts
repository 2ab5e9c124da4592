import { push } from '@/platform/pages'

export const playVideo = (src: string) => push({ path: '/pages/redact/article/viewVideo', query: { src } })
