/** State that pages share, such as a copy of the session and the font scale. */
import { createPinia, defineStore, setActivePinia } from 'pinia'
import type { Session } from '@/model/user'
import { storage } from '@/platform/storage'
import type { SystemInfo } from '@/platform/system'
import { settings } from '@/settings'
import { entriesOf } from '@/utils/untrustedRecord'

const history = (key: string) => entriesOf(storage.get(key), (one) => typeof one === 'string')

export const pinia = createPinia()
setActivePinia(pinia)

export const useStore = defineStore('quorvi', {
  state: () => ({
    fontScale: 1,
    systemLog: {} as Partial<SystemInfo>,
    httpImage: settings.httpImage,
    /** A copy of the stored session. It stays when that one expires. */
    user: {} as Partial<Session>,
    appStatus: '' as string | number,
    appSystem: '',
    isUpdata: true,
    uploadSchedule: 0,
    roomHistory: history('roomHistory'),
    customerHistory: history('customerHistory'),
  }),
  getters: {
    getUser: (state) => state.user,
    /** Whether an app store is reviewing this very build on iOS. Many paid features are then hidden. */
    inReview: ({ appSystem, appStatus }) => appSystem === 'ios' && !appStatus,
  },
  actions: {
    setFontScale(scale: number) {
      this.fontScale = scale
    },
    setSystemLog(info: SystemInfo) {
      this.systemLog = info
    },
    setUser(user: Partial<Session>) {
      this.user = user
    },
    setAppStatus(status: string | number) {
      this.appStatus = status
    },
    setAppSystem(system: string) {
      this.appSystem = system
    },
    setIsUpdata(toggle: boolean) {
      this.isUpdata = toggle
    },
    setUploadSchedule(percent: unknown) {
      if (typeof percent === 'number' && !Number.isNaN(percent)) this.uploadSchedule = percent
    },
    enterHistory(text: string) {
      this.roomHistory = [...this.roomHistory, text]
      storage.set('roomHistory', this.roomHistory)
    },
    enterCustomerHistory(text: string) {
      this.customerHistory = [...this.customerHistory, text]
      storage.set('customerHistory', this.customerHistory)
    },
    forgetSearches() {
      for (const key of ['roomHistory', 'customerHistory'] as const) {
        this[key] = []
        storage.remove(key)
      }
    },
  },
})
