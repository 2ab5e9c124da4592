/** Which widget edits which type of field. */
import type { Component } from 'vue'
import { late } from '@/platform/late'
import UserPhone from './UserPhone.vue'
import AddAgent from './fields/AddAgent.vue'
import AddContacts from './fields/AddContacts.vue'
import DatePicker from './fields/DatePicker.vue'
import Input from './fields/Input.vue'
import Place from './fields/Place.vue'
import Radio from './fields/Radio.vue'
import Region from './fields/Region.vue'
import Select from './fields/Select.vue'
import SelectChange from './fields/SelectChange.vue'
import SelectKFSJ from './fields/SelectKFSJ.vue'
import SelectPath from './fields/SelectPath.vue'
import SelectSFMN from './fields/SelectSFMN.vue'
import Stars from './fields/Stars.vue'
import Textarea from './fields/Textarea.vue'
import CommunityNote from './parts/CommunityNote.vue'
import Divider from './parts/Divider.vue'
import Heading from './parts/Heading.vue'
import Note from './parts/Note.vue'

export interface WidgetEntry<W = Component> {
  widget: W
  /** "full" rows have no label column: the widget spans the row. */
  row: 'labelled' | 'full'
  /** Whether the widget updates itself when the page changes the field's value. If not, the form recreates the widget.
   *  Text fields have `follows`, since a recreated text field would lose its caret. */
  follows?: boolean
}

const labelled = <W>(widget: W): WidgetEntry<W> => ({ widget, row: 'labelled' })
const typed = <W>(widget: W): WidgetEntry<W> => ({ ...labelled(widget), follows: true })
const full = <W>(widget: W): WidgetEntry<W> => ({ widget, row: 'full' })

/** For widgets that upload files: their code is large, so it is fetched only when a form shows one of them. */
const later = <W extends Component>(loader: () => Promise<{ default: W }>) => labelled(late(loader))

export const registry = {
  text: typed(Input),
  number: typed(Input),
  digit: typed(Input),
  textarea: typed(Textarea),
  radio: labelled(Radio),
  checkbox: labelled(Radio),
  stars: labelled(Stars),
  selectChange: labelled(SelectChange),
  date: labelled(DatePicker),
  dateChange: labelled(DatePicker),
  dateTime: labelled(DatePicker),
  userPhone: labelled(UserPhone),
  select: labelled(Select),
  selectSFMN: labelled(SelectSFMN),
  selectKFSJ: labelled(SelectKFSJ),
  selectPath: labelled(SelectPath),
  region: labelled(Region),
  place: labelled(Place),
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
