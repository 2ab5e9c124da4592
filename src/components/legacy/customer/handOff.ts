/** The older forms hand their record on through the storage: the last writer wins, and nobody removes it. */
import { storage } from '@/platform/storage'
import { asRecord, type UntrustedRecord } from '@/utils/untrustedRecord'

const KEY = 'storage_key'

export const handOff = (form: object): void => storage.set(KEY, { form })
export const handedForm = (): UntrustedRecord => asRecord(asRecord(storage.get(KEY)).form)
