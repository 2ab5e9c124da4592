import type { CircleMember } from '@/model/circle'

export const personOf = ({ user_model, user }: CircleMember) => ({
  avatar: user_model?.avatar,
  name: user_model?.nickname || user?.nickname || '',
})

export interface PersonAction {
  name: string
  danger?: boolean
  run(): unknown
}

export const CARD_TIP = '在这里可以设置你在这个圈子的名片，这个名片只会在此圈子内显示'
