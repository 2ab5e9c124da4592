import { dial } from '@/platform/device'
import { actionSheet } from '@/platform/dialogs'
import { operator } from '@/operator'
import { useStore } from '@/store'

/** iOS asks by itself before it dials. A call that is given up or fails needs no message. */
export async function callHotline(): Promise<void> {
  const [number = ''] = operator.hotlines
  const asked = useStore().systemLog.platform === 'ios' ? Promise.resolve() : actionSheet({ items: [number, '呼叫'] })
  await asked.then(() => dial(number)).catch(() => {})
}
