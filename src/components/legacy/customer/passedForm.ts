/** Passes the record of an older form to the page `mi/Customer/edit`, through the storage. */
import { storage } from '@/platform/storage'
import { asRecord, type UntrustedRecord } from '@/utils/untrustedRecord'

const KEY = 'storage_key'

export const passForm = (form: object): void => storage.set(KEY, { form })
export const passedForm = (): UntrustedRecord => asRecord(asRecord(storage.get(KEY)).form)
