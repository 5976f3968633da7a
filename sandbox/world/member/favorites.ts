import { products } from '../goods/goods'
import { table } from '../tools/table'

export interface Favorite {
  memberId: number
  kind: 'product' | 'store' | 'article'
  /** Of products, their SKUs too. */
  entityId: number
  /** Stands above the others. */
  isPinned?: boolean
}

export const favorites = table<Favorite>(
  'favorites',
  () => [
    ...products
      .filter((_, place) => place % 37 === 5)
      .map(({ id }): Favorite => ({ memberId: 10001, kind: 'product', entityId: id })),
    ...[1002, 1007].map((entityId): Favorite => ({ memberId: 10001, kind: 'store', entityId })),
  ],
  { isKept: true },
)
