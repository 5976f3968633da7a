/*
 * Tells gifts from other order items by their `productSaleType` alone.
 */
import { productSaleTypes } from '@/api/codes/order'
import type { OrderItem } from '@/api/my-order'

export const isGift = ({ productSaleType }: Pick<OrderItem, 'productSaleType'>) =>
  productSaleType === productSaleTypes.gift
