/** Shows pictures in full screen, and saves files to the phone. */
import { actionSheet, openDialogs, ShowToast } from './dialogs'
import { isCancel } from './failure'
import { extensionOf, localFile, localPath, nameOf } from './localFiles'
import { longPress } from './longPress'
import { announce } from './announce'
import { addOverlay } from './overlays'
import { codeFor } from './present'

export interface PreviewChoice {
  /** `itemIndex`: the chosen entry of the long-press menu. `imageIndex`: the picture that was pressed. */
  itemIndex: number
  imageIndex: number
}

export const PICTURE_MENU = ['发送给朋友', '保存图片', '收藏']

let viewing = false

/** Resolves when the preview is closed. A long press opens a menu with the entries `longPress`. Choosing an entry also
 *  closes the preview, and the result names the entry. */
export async function previewImages(options: {
  urls: string[]
  /** The position of the first picture to show. */
  current?: number
  longPress?: string[]
}): Promise<PreviewChoice | void> {
  const { urls, current = 0, longPress: menu = [] } = options
  if (!urls.length || viewing) return
  viewing = true
  const { alt } = document.activeElement as HTMLImageElement
  const nameOf = (at: number) => (urls.length > 1 ? `图片 ${at + 1} / ${urls.length}` : alt || '图片')
  const code = await codeFor(() => import('./pictureViewer')).catch(
    (failure) => void (isCancel(failure) || ShowToast('图片加载失败')),
  )
  if (!code) {
    viewing = false
    return
  }
  const { default: Viewer } = code
  // Lifting the finger after the long press that opened the menu doesn't close the preview.
  const close = () => void (openDialogs.sheet || viewer.close())
  const viewer = new Viewer({
    dataSource: urls.map((src, at) => ({ src, alt: nameOf(at) })),
    index: current,
    loop: false,
    bgOpacity: 1,
    wheelToZoom: true,
    tapAction: close,
    imageClickAction: close,
    bgClickAction: close,
    zoom: false,
    // A long screenshot opens as wide as the screen, at its top. As a whole it would be too narrow to read.
    initialZoomLevel: ({ fit, fill, elementSize, panAreaSize }) =>
      elementSize!.y > 2.5 * elementSize!.x && elementSize!.x * fit < panAreaSize!.x / 2 ? fill : fit,
    secondaryZoomLevel: ({ initial }) => Math.min(1, initial * 3),
    closeTitle: '关闭',
    arrowPrevTitle: '上一张',
    arrowNextTitle: '下一张',
    errorMsg: '图片加载失败',
    indexIndicatorSep: ' / ',
    mainClass: 'platform-preview',
    appendToEl: document.querySelector<HTMLElement>('#app')!,
    trapFocus: false,
    returnFocus: false,
  })
  viewer.on('initialZoomPan', ({ slide }) => void (slide.pan.y = slide.bounds.min.y))
  // The viewer wants each picture's size before it shows it.
  viewer.on('gettingData', ({ data, index: at }) => {
    if (data.width) return
    const probe = new Image()
    const measured = () => {
      data.width = probe.naturalWidth || window.innerWidth
      data.height = probe.naturalHeight || window.innerWidth
      viewer.refreshSlideContent(at)
    }
    probe.addEventListener('load', measured)
    probe.addEventListener('error', measured)
    probe.src = data.src!
  })

  return new Promise((resolve) => {
    let choice: PreviewChoice | undefined
    // Runs before the viewer fades out. `focus.ts` moves the focus into the topmost element with the role `dialog`. So
    // the viewer loses this role now, and the focus returns to the page without waiting for the fade.
    const leave = () => {
      closed()
      viewer.element!.removeAttribute('role')
    }
    const closed = addOverlay(() => {
      leave()
      // `close` does nothing while the viewer is still opening.
      if (viewer.opener.isOpening) viewer.on('openingAnimationEnd', () => viewer.close())
      else viewer.close()
    })
    viewer.on('close', leave)
    viewer.on('destroy', () => {
      viewing = false
      resolve(choice)
    })
    viewer.init()
    let shown = viewer.currIndex
    // The viewer also reports a change when it learns a picture's size.
    viewer.on('change', () => shown === viewer.currIndex || announce(nameOf((shown = viewer.currIndex))))
    // Below the dialogs, above everything else.
    viewer.element!.style.setProperty('--pswp-root-z-index', '2950')
    viewer.element!.ariaLabel = '查看图片'
    // Removes the buttons' labels: they equal the titles, and screen readers would say both.
    for (const button of viewer.element!.querySelectorAll('button')) button.ariaLabel = null
    const press = longPress(() => {
      const imageIndex = viewer.currIndex
      actionSheet({ items: menu }).then(
        ({ index: itemIndex }) => {
          choice = { itemIndex, imageIndex }
          viewer.close()
        },
        () => {}, // dismissed: the preview stays
      )
    })
    if (menu.length)
      for (const [name, hear] of Object.entries(press)) viewer.element!.addEventListener(name, hear as EventListener)
  })
}

/** Passes the file to the browser's downloads. */
export async function saveToAlbum(path: string, kind: 'image' | 'video'): Promise<void> {
  const file = await localFile(path)
  await saveAs(file, nameFor(file, kind))
}

const nameFor = (file: File, kind: string) => {
  const named = nameOf(file.name)
  return /^(file|cover)\./.test(named) || !named
    ? `${kind}-${Date.now()}.${extensionOf(file.name, file.type) || (kind === 'video' ? 'mp4' : 'jpg')}`
    : named
}

export async function saveAs(file: File, name = file.name): Promise<void> {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60000)
}

export const dataUrlToPath = async (data: string): Promise<string> => localPath(await localFile(data))
