/** The phone, as a login names it. */
import { unauthorizeds } from '@/api/user'
import type { PhoneId } from '@/model/user'
import { pushMessages } from '@/platform/push'
import { storage } from '@/platform/storage'
import { useStore } from '@/store'
import { storedSession } from '@/store/session'

export function useLoginDevice() {
  const { systemLog } = useStore()
  let known: PhoneId = { clientid: '', deviceId: '', device: '', device_model: '' }

  return {
    device: () => ({
      clientid: known.clientid,
      deviceId: known.deviceId,
      deviceModel: known.device_model,
      deviceBrand: known.device,
    }),
    async identify(): Promise<void> {
      const clientid = await pushMessages.clientId()
      const { deviceId, deviceBrand, deviceModel } = systemLog
      known = { clientid, deviceId, device: deviceBrand, device_model: deviceModel }
      storage.set('phoneId', known)
      if (storedSession()) unauthorizeds(known).catch(() => {})
    },
  }
}

export type LoginDevice = ReturnType<ReturnType<typeof useLoginDevice>['device']>
