import { uploadFile, type UploadType } from '@/api/upload'
import type { PendingEmits, WidgetEmits, WidgetProps } from '@/components/form/types'
import { useFieldValue } from '@/components/form/useFieldValue'
import { useUploads } from './useUploads'
import { pictureKey } from '@/utils/image'

/** Uploads the files of a form field, whose value is the list of their keys in the object store. */
export function useStoredFiles(
  props: Readonly<WidgetProps<string[]> & { uploadType: UploadType }>,
  emit: WidgetEmits<string[]> & PendingEmits,
) {
  const { value, set } = useFieldValue<string[]>(props, emit, { read: (given) => given || [] })
  return useUploads({
    given: value.value,
    send: async ({ path }) => (await uploadFile({ filelist: [path], type: props.uploadType })).data[0]!.path,
    write: (stored) => set(stored.map(pictureKey)),
    pending: (running) => emit('pending', running),
  })
}
