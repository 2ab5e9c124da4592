/** The data by which a login identifies the phone. */
import { unauthorizeds } from '@/api/user'
import type { PhoneId } from '@/model/user'
import { pushMessages } from '@/platform/push'
import { storage } from '@/platform/storage'
import { useStore } from '@/store'
import { storedSession } from '@/store/session'

export function useLoginDevice() {
  const { systemLog } = useStore()
  let phoneId: PhoneId = { clientid: '', deviceId: '', device: '', device_model: '' }

  return {
    device: () => ({
      clientid: phoneId.clientid,
      deviceId: phoneId.deviceId,
      deviceModel: phoneId.device_model,
      deviceBrand: phoneId.device,
    }),
    async identify(): Promise<void> {
      const clientid = await pushMessages.clientId()
      const { deviceId, deviceBrand, deviceModel } = systemLog
      phoneId = { clientid, deviceId, device: deviceBrand, device_model: deviceModel }
      storage.set('phoneId', phoneId)
      if (storedSession()) unauthorizeds(phoneId).catch(() => {})
    },
  }
}

export type LoginDevice = ReturnType<ReturnType<typeof useLoginDevice>['device']>
