/** Rows that the older agency and store forms share. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import { cardSamples } from '@/components/upload/documents'
import type ImgTile from '@/components/upload/ImgTile.vue'
import PictureField from '@/components/upload/PictureField.vue'
import { ShowToast } from '@/platform/dialogs'
import { customRow, type More } from '@/components/agency/certification/rows'
import BusinessChips from './BusinessChips.vue'

type Tile = InstanceType<typeof ImgTile>['$props']

export const NOT_OPEN = '暂未开放'
export const sayNotOpen = () => ShowToast(NOT_OPEN)

/** The round tile of an avatar. */
export const garden = (text: string): Tile => ({ text, round: true, uploadType: 'circle', clearsLocked: true })

export const pictureRow = (name: string, label: string, tile: Tile, more?: More): FieldRecord =>
  customRow(PictureField, name, label, { props: { pictures: [tile] }, ...more })

export const cardRow = (name: string, label: string, tile: Tile, more?: More): FieldRecord =>
  customRow(PictureField, name, label, {
    props: {
      pictures: [
        { ...tile, text: '上传人像页', sample: cardSamples.face },
        { ...tile, text: '上传国徽页', sample: cardSamples.back },
      ],
    },
    ...more,
  })

export const businessRow = (more?: More): FieldRecord =>
  customRow(BusinessChips, 'business', '主营业务', { borderBottom: false, ...more })
