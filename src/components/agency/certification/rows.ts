/** The rows, rules and hints that the certification forms share. */
import { markRaw } from 'vue'
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rule, Rules } from '@/components/form/rules'
import type { Option } from '@/components/form/types'
import type { DocumentOptions } from '@/components/upload/documents'
import PictureField from '@/components/upload/PictureField.vue'
import { openStoredFile } from '@/composables/storedFile'

export const hints = {
  scan: '请上传原件扫描件，不可使用复印件扫描，支持拓展名：jpg、jpeg、png格式的图片。',
  card: '请上传原件扫描件或者照片，不可使用复印件扫描。支持拓展名：jpg、jpeg、png格式的图片。',
  scanOrPhoto: '请上传原件扫描件或者照片，不可使用复印件扫描，支持拓展名：jpg、jpeg、png格式的图片。',
  truthful: '说明：请确保提交资料的真实有效，避免认证失败或被举报封号。',
}

export const openLetterTemplate = () => openStoredFile('/static/QYSQWTS.docx', { menu: true })

export type More = Partial<FieldRecord>

export const textRow = (name: string, label: string, placeholder?: string, more?: More): FieldRecord => ({
  type: 'text',
  name,
  label,
  placeholder,
  trim: true,
  ...more,
})

/** A picker with two columns. Only the choice in the second column is stored and shown. */
export const groupedRow = (name: string, label: string, options: readonly Option[], more?: More): FieldRecord => ({
  type: 'select',
  name,
  label,
  options,
  column: 2,
  format: String,
  ...more,
})

export const customRow = (widget: object, name: string, label: string, more?: More): FieldRecord => ({
  type: 'custom',
  widget: markRaw(widget),
  name,
  label,
  labelPosition: 'top',
  ...more,
})

export const documentRow = (name: string, label: string, documents: DocumentOptions[], more?: More): FieldRecord =>
  customRow(PictureField, name, label, { ...more, props: { documents, ...more?.props } })

export const required = (message: string, more?: Rule): Rule => ({
  required: true,
  show: true,
  trigger: ['change', 'blur'],
  message,
  ...more,
})

export const requiredRules = (messages: Record<string, string>): Rules =>
  Object.fromEntries(Object.entries(messages).map(([name, message]) => [name, [required(message)]]))

/** The user adds the two pictures one by one, so a missing one is reported only when the form is sent. */
export const bothSides = (front: string, back = front): Rule[] =>
  [front, back].map((message, at) =>
    required(message, { trigger: [], validator: (keys) => Boolean((keys as string[])[at]) }),
  )
