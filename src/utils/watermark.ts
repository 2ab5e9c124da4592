/** The image host draws a text onto a picture whose key ends in this request. */
const REQUEST = '?x-oss-process=image/watermark,'

export function watermarkSuffix(nickname: string): string {
  const bytes = new TextEncoder().encode(`Quorvi@${nickname.slice(0, 7)}`)
  const text = btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
  return `${REQUEST}text_${text},color_FFFFFF,size_24,shadow_50`
}

/** The watermark spells its owner's name: nothing anonymous may carry it. */
export const withoutWatermark = (key: string): string => key.split(REQUEST)[0]!
