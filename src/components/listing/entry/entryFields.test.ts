import { expect, it } from 'vitest'
import { registrationText } from '@/model/houseDetails'
import { entryFields } from './entryFields'

it('stores for shops the answer that their pages then show', () => {
  const field = entryFields({ LRLX: '商铺', JYLX: '出租' }).find(({ name }) => name === 'KFZCGS')
  const { option = [] } = field as { option?: { name: string; value: string }[] }
  expect(option.map(({ value }) => registrationText(value))).toEqual(['可注册', '不可注册'])
})
