import type { OrderItem } from '@/api/my-order'

export const isGift = ({ productSaleType }: Pick<OrderItem, 'productSaleType'>) => productSaleType === 4
