import type { OrderItem } from '@/api/my-order'
import { productSaleTypes } from '@/api/order-codes'

export const isGift = ({ productSaleType }: Pick<OrderItem, 'productSaleType'>) =>
  productSaleType === productSaleTypes.gift
