import { dealType, type Contract } from './customer'
import { perSquareMetre, trimTrailingZeros } from './houseFacts'

export const isSale = ({ type_flag }: Contract): boolean => Number(type_flag) === dealType.sale

export const contractLabels = (contract: Contract) =>
  isSale(contract)
    ? { sum: '成交总价', unit: '万元', perArea: '元/m²' }
    : { sum: '成交租金', unit: '元/月', perArea: '元/m²/天' }

/** In 元 a m² for a sale, in 元 a m² and day for a rent. */
export const contractUnitPrice = (contract: Contract): string =>
  Number(contract.area) > 0
    ? trimTrailingZeros(perSquareMetre(contract.CJZJ ?? 0, contract.area, isSale(contract)))
    : ''
