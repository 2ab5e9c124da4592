import { dial } from '@/platform/device'
import { actionSheet } from '@/platform/dialogs'
import { operator } from '@/operator'
import { useStore } from '@/store'

/** Calls the hotline. iOS asks by itself before it dials. */
export async function callHotline(): Promise<void> {
  const [number = ''] = operator.hotlines
  const asked = useStore().systemLog.platform === 'ios' ? Promise.resolve() : actionSheet({ items: [number, '呼叫'] })
  await asked.then(() => dial(number)).catch(() => {})
}
