import { products } from '../goods/goods'
import type { Store } from '../store/stores'
import { table } from '../tools/table'
import type { Member } from './members'

export interface Favorite {
  memberId: number
  kind: 'product' | 'store'
  /** Id of what the member likes: a store, a product or one of the product's SKUs. */
  entityId: number
  isPinned?: boolean
}

export const favorites = table<Favorite>('favorites', () => [
  ...products
    .filter((_, index) => index % 37 === 5)
    .map(({ id }): Favorite => ({ memberId: 10001, kind: 'product', entityId: id })),
  ...[1002, 1007].map((entityId): Favorite => ({ memberId: 10001, kind: 'store', entityId })),
])

const followRecordsOf = ({ id }: Store) => favorites.filter(({ kind, entityId }) => kind === 'store' && entityId === id)

/** Returns the number of the store's followers: the invented ones and the members. */
export const followerCountOf = (store: Store) => store.favoriteNum + followRecordsOf(store).length
export const isFollowedBy = (store: Store, member?: Member) =>
  followRecordsOf(store).some(({ memberId }) => memberId === member?.id) ? 1 : 0
