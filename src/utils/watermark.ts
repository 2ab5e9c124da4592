/** A suffix to a picture's key asks the image host for a watermark with the uploader's nickname. */
const REQUEST = '?x-oss-process=image/watermark,'

export function watermarkSuffix(nickname: string): string {
  const bytes = new TextEncoder().encode(`Quorvi@${nickname.slice(0, 7)}`)
  const text = btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
  return `${REQUEST}text_${text},color_FFFFFF,size_24,shadow_50`
}

export const withoutWatermark = (key: string): string => key.split(REQUEST)[0]!
