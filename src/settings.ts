/** The addresses of all servers. Without settings they lie on the back end's host, and that is the page's own
 *  origin. */
export const env: Record<string, string | undefined> = import.meta.env ?? {}
const apiHost = env.VITE_API_HOST ?? ''
export const host = apiHost || (globalThis.location?.origin ?? '')

export const settings = {
  /** The back end's root, before "/app/v2" and "/api/". */
  apiHost,
  /** Whether the back end supports the extensions that docs/settings.md lists, as the local one does. Without them the
   *  app never repeats a call by itself. */
  extensions: !apiHost || env.VITE_EXTENSIONS === '1',
  /** The chat socket's address up to its query. */
  chatSocketUrl: env.VITE_CHAT_SOCKET_URL ?? `${host.replace(/^http/, 'ws')}/connect`,
  /** Base address of stored pictures and files: an object key follows it. */
  httpImage: env.VITE_HTTP_IMAGE ?? `${apiHost}/oss/`,
  /** The public web pages that links and codes lead to. */
  webHost: env.VITE_WEB_HOST ?? host,
  /** The object store's own host, with the default pictures. */
  storageHost: env.VITE_STORAGE_HOST ?? host,
  /** Host of the page that opens the app, or offers its download. */
  downloadHost: env.VITE_DOWNLOAD_HOST ?? host,
  /** The web pages that the app shows inside itself, such as the search on a map. */
  h5Host: env.VITE_H5_HOST ?? host,
  mapHost: env.VITE_MAP_HOST ?? host,
  /** The map service's key, for calls straight to a map vendor. A back end in between adds a key of its own. */
  mapKey: env.VITE_MAP_KEY ?? '',
  /** 16 digits that encrypt invitation texts: all copies of the app need the same ones. */
  fieldKey: env.VITE_FIELD_KEY ?? '',
  /** The app's identifier on the account service. */
  appid: env.VITE_APP_ID ?? 'quorvi-local',
  emojiBase: env.VITE_EMOJI_BASE ?? '/static/emoji/',
  /** The web pages that `pages/IM/list/web` and `pages/IM/list/link` show. */
  articlePage: env.VITE_ARTICLE_PAGE ?? `${apiHost}/h5/module/weekly.html`,
  linkPage: env.VITE_LINK_PAGE ?? `${apiHost}/h5/module/links.html`,
  monthPage: env.VITE_MONTH_PAGE ?? `${apiHost}/calc/`,
  bucket: env.VITE_BUCKET ?? 'quorvia',
  /** Where files are uploaded to the object store. */
  storeEndpoint: env.VITE_STORE_ENDPOINT ?? apiHost,
  /** A link counts as a shop's when its host is one of these domains, or lies below one. */
  shopDomains: {
    jd: (env.VITE_JD_DOMAINS ?? 'jd.com').split(','),
    taobao: (env.VITE_TAOBAO_DOMAINS ?? 'tb.cn,tmall.com,taobao.com').split(','),
  },
  /** The address of the list on the sample page of a question's answers. The session token is never sent there. */
  sampleAnswersUrl: env.VITE_SAMPLE_ANSWERS_URL ?? `${host}/samples/answers`,
  /** What the page with a single video plays: an address, or a key on the image host. */
  sampleVideo: env.VITE_SAMPLE_VIDEO ?? 'seed/clip-city.mp4',
  /** How the app names itself to the upload endpoint. */
  uploadIdentity: {
    uid: env.VITE_UPLOAD_UID ?? '99',
    client: env.VITE_UPLOAD_CLIENT ?? 'app',
    accountid: env.VITE_UPLOAD_ACCOUNT ?? 'DP',
  },
}
