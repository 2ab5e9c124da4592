/** Which widget edits which type of field. */
import type { Component } from 'vue'
import { late } from '@/platform/late'
import UserPhone from './UserPhone.vue'
import AddAgent from './fields/AddAgent.vue'
import AddContacts from './fields/AddContacts.vue'
import DatePicker from './fields/DatePicker.vue'
import Input from './fields/Input.vue'
import Radio from './fields/Radio.vue'
import Region from './fields/Region.vue'
import Select from './fields/Select.vue'
import SelectChange from './fields/SelectChange.vue'
import SelectKFSJ from './fields/SelectKFSJ.vue'
import SelectPath from './fields/SelectPath.vue'
import SelectSFMN from './fields/SelectSFMN.vue'
import Textarea from './fields/Textarea.vue'
import CommunityNote from './parts/CommunityNote.vue'
import Divider from './parts/Divider.vue'
import Heading from './parts/Heading.vue'
import Note from './parts/Note.vue'
import type { FieldType } from './types'

export interface WidgetEntry {
  widget: Component
  /** "full" rows have no label column: the widget spans the row. */
  row: 'labelled' | 'full'
}

const labelled = (widget: Component): WidgetEntry => ({ widget, row: 'labelled' })
const full = (widget: Component): WidgetEntry => ({ widget, row: 'full' })

/** Widgets that send files bring much code along: it is fetched when a form shows one. */
const later = (loader: () => Promise<{ default: Component }>): WidgetEntry => labelled(late(loader))

export const registry: Record<FieldType, WidgetEntry> = {
  text: labelled(Input),
  number: labelled(Input),
  digit: labelled(Input),
  textarea: labelled(Textarea),
  radio: labelled(Radio),
  selectChange: labelled(SelectChange),
  date: labelled(DatePicker),
  dateChange: labelled(DatePicker),
  userPhone: labelled(UserPhone),
  select: labelled(Select),
  selectSFMN: labelled(SelectSFMN),
  selectKFSJ: labelled(SelectKFSJ),
  selectPath: labelled(SelectPath),
  region: labelled(Region),
  upload: later(() => import('@/components/upload/Upload.vue')),
  uploadImage: later(() => import('@/components/upload/UploadImage.vue')),
  uploadVideo: later(() => import('./fields/UploadVideo.vue')),
  idCard: later(() => import('./fields/IdCard.vue')),
  addContacts: full(AddContacts),
  addAgent: full(AddAgent),
  title: full(Heading),
  tip: full(Note),
  community: full(CommunityNote),
  line: full(Divider),
}
