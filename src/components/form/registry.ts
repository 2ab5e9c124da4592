/** Which widget edits which type of field. */
import { defineAsyncComponent, type Component } from 'vue'
import type { FieldType } from './types'

export interface WidgetEntry {
  widget: Component
  /** "full" rows have no label column: the widget spans the row. */
  row: 'labelled' | 'full'
}

/** Widgets that send files bring much code along: it is fetched when a form shows one. */
const files = import.meta.glob<{ default: Component }>([
  '../Upload/Upload.vue',
  '../UploadImage/UploadImage.vue',
  './fields/UploadVideo.vue',
  './fields/IdCard.vue',
])
const later = (path: string): WidgetEntry => ({ widget: defineAsyncComponent(files[path]!), row: 'labelled' })

export const registry: Partial<Record<FieldType, WidgetEntry>> = {
  upload: later('../Upload/Upload.vue'),
  uploadImage: later('../UploadImage/UploadImage.vue'),
  uploadVideo: later('./fields/UploadVideo.vue'),
  idCard: later('./fields/IdCard.vue'),
}
