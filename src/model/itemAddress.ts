import { newsType } from './news'

export function itemAddress(kind: number, uuid: string): { route: string; query: Record<string, string> } {
  if (kind === newsType.video) return { route: 'pages/video/listLook/index/index', query: { id: uuid } }
  const routes: Record<number, string> = {
    [newsType.question]: 'pages/topic/topic',
    [newsType.answer]: 'pages/home/informationDetails/qaDetails',
  }
  return { route: routes[kind] ?? 'pages/home/informationDetails/index', query: { uuid } }
}
