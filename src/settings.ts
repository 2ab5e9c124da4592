/** The addresses of the servers, and other settings of a build. docs/settings.md explains them. */
export const env: Record<string, string | undefined> = import.meta.env ?? {}
const apiHost = env.VITE_API_HOST ?? ''
export const host = apiHost || (globalThis.location?.origin ?? '')

export const settings = {
  /** The back end's root, before "/app/v2" and "/api/". */
  apiHost,
  /** Whether the back end supports the extensions that docs/settings.md lists. */
  extensions: !apiHost || env.VITE_EXTENSIONS === '1',
  chatSocketUrl: env.VITE_CHAT_SOCKET_URL ?? `${host.replace(/^http/, 'ws')}/connect`,
  /** An object key follows this address. */
  httpImage: env.VITE_HTTP_IMAGE ?? `${apiHost}/oss/`,
  webHost: env.VITE_WEB_HOST ?? host,
  storageHost: env.VITE_STORAGE_HOST ?? host,
  downloadHost: env.VITE_DOWNLOAD_HOST ?? host,
  h5Host: env.VITE_H5_HOST ?? host,
  mapHost: env.VITE_MAP_HOST ?? host,
  /** For a `mapHost` that asks for a key. */
  mapKey: env.VITE_MAP_KEY ?? '',
  fieldKey: env.VITE_FIELD_KEY ?? '',
  appid: env.VITE_APP_ID ?? 'quorvi-local',
  emojiBase: env.VITE_EMOJI_BASE ?? '/static/emoji/',
  articlePage: env.VITE_ARTICLE_PAGE ?? `${apiHost}/h5/module/weekly.html`,
  linkPage: env.VITE_LINK_PAGE ?? `${apiHost}/h5/module/links.html`,
  monthPage: env.VITE_MONTH_PAGE ?? `${apiHost}/calc/`,
  bucket: env.VITE_BUCKET ?? 'quorvia',
  storeEndpoint: env.VITE_STORE_ENDPOINT ?? apiHost,
  /** A link counts as a shop's when its host is one of these domains, or lies below one. */
  shopDomains: {
    jd: (env.VITE_JD_DOMAINS ?? 'jd.com').split(','),
    taobao: (env.VITE_TAOBAO_DOMAINS ?? 'tb.cn,tmall.com,taobao.com').split(','),
  },
  /** The session token is never sent to this address. */
  sampleAnswersUrl: env.VITE_SAMPLE_ANSWERS_URL ?? `${host}/samples/answers`,
  /** The video on the sample page `pages/video/index`: its address, or its key on the image host. */
  sampleVideo: env.VITE_SAMPLE_VIDEO ?? 'seed/clip-city.mp4',
  uploadIdentity: {
    uid: env.VITE_UPLOAD_UID ?? '99',
    client: env.VITE_UPLOAD_CLIENT ?? 'app',
    accountid: env.VITE_UPLOAD_ACCOUNT ?? 'DP',
  },
}
