/** What the buttons of the mock-ups do. */
import { callPhone } from '@/composables/chat/contact'
import { push } from '@/platform/pages'
import { PICTURE_MENU, previewImages } from '@/platform/preview'
import { ShowToast } from '@/platform/dialogs'
import { formatImage } from '@/utils/image'
import { sample } from './samples'

/** Returns false, so that a sheet stays open and keeps its text. */
export function notOffered(): false {
  ShowToast('暂未开放')
  return false
}

/**
 * The targets are fixed ids from `sample`, so these functions need no arguments and can serve
 * directly as the action of a button.
 */
export const sampleChat = () => push({ path: '/pages/IM/chat/privateChat/privateChat', query: { to: sample.partner } })
export const sampleCall = () => callPhone(sample.phone)
export const openAgency = () =>
  push({ path: '/pages/mi/certification/publish/serviceStore', query: { id: sample.agency } })

/**
 * The type admits four pages, three of them under `more/`: "more/answer" opens
 * `/pages/houseDetail/more/answer` for the sample project.
 */
export const openOfProject = (page: 'similarHouse' | `more/${'goldBroker' | 'houseInformation' | 'answer'}`) =>
  push({ path: `/pages/houseDetail/${page}`, query: { id: sample.project } })

/**
 * Takes the key of a picture, as `picture` makes it, and not its full address.
 */
export const preview = (key: string) => previewImages({ urls: [formatImage(key)], longPress: PICTURE_MENU })
