import { QUIET } from '@/api/client'
import { getAppStatus } from '@/api/public'
import { storage } from '@/platform/storage'
import { useStore } from '@/store'

/** Asks the server which version of the app an app store is reviewing. If it is the running one, `appStatus` becomes
 *  empty. On iOS `store.inReview` is then true, and the app hides some parts, for example the wallet. */
export async function fetchReviewFlag(): Promise<void> {
  const store = useStore()
  const reviewed = await getAppStatus(undefined, QUIET)
  const { appVersionCode, platform = '' } = store.systemLog
  const status = typeof reviewed !== 'object' && Number(reviewed) === appVersionCode ? '' : reviewed
  storage.set('appStatus', status)
  store.setAppStatus(status)
  storage.set('appSystem', platform)
  store.setAppSystem(platform)
}
