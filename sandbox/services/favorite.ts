/*
 * Keeps the products and stores that members mark as favourites, and answers the calls that add,
 * remove, count, list and pin them. All rows live in one shared `favorites` array, told apart by
 * member and kind, so reads go through `favoritesOf` and removals test both fields. The lists turn
 * rows into what the app shows, drop those whose product or store can't be found, filter by name
 * and cut the page last. Pinning exists for stores alone and changes the order of their list.
 */
import type { FavoriteStore } from '@/api/favorite'
import type { FavoriteCount } from '@/api/member'
import {
  toList,
  needsLogin,
  defineAlternatives,
  pageResponse,
  refuse,
  refuseGuests,
  defineServices,
  type MemberCall,
} from '../service'
import {
  dropRows,
  favorites,
  footprintsOf,
  productAndSkuById,
  singleStoreFilter,
  storeById,
  type Favorite,
  type Member,
} from '../world'
import { communityCountsOf } from './common'
import { goodsRow } from './product/info'
import { storeRow } from './store/info'

type FavoriteKind = Favorite['kind']

/**
 * New favourites are pushed to the end of the array, so reversing gives the latest first. The
 * result is a new array, but its rows are the shared objects.
 */
const favoritesOf = ({ id }: Member, kind: FavoriteKind) =>
  favorites.filter((favorite) => favorite.memberId === id && favorite.kind === kind).toReversed()

/** Returns the member's favourite products. A single-store app shows only the products of its own store. */
const favoriteProductsOf = (member: Member, query: Record<string, unknown>) => {
  const isShown = singleStoreFilter(query)
  return favoritesOf(member, 'product').filter(({ entityId: productId }) => isShown({ productId }))
}

/** Adds favourites, except for those that the member already has. */
function addFavorites({ id: memberId }: Member, kind: FavoriteKind, ids: unknown[]) {
  // Ids may arrive as text, while rows hold numbers and are compared with `===`.
  for (const entityId of ids.map(Number)) {
    if (!(kind === 'store' ? storeById(entityId) : productAndSkuById(entityId))) throw refuse('内容不存在或已下架')
    const isSameFavorite = (row: Favorite) =>
      row.memberId === memberId && row.kind === kind && row.entityId === entityId
    // The check runs against the live array on every pass, so the ids [7, 7] in one batch add a
    // single row.
    if (!favorites.some(isSameFavorite)) favorites.push({ memberId, kind, entityId })
  }
}

/**
 * The kind is fixed when the handler is made. Ids that the member doesn't have as favourites of
 * this kind are ignored without an error.
 */
const makeRemovalHandler =
  (kind: FavoriteKind) =>
  ({ member, body }: MemberCall) => {
    const ids = toList(body.entityIds).map(Number)
    dropRows(favorites, (row) => row.memberId === member.id && row.kind === kind && ids.includes(row.entityId))
  }

/**
 * Returns an empty array for a product that can't be found, which `flatMap` then leaves out of the
 * list. The favourite itself stays stored and still counts in `productCount`.
 */
function favoriteProductRow({ entityId }: Favorite) {
  const { product, sku } = productAndSkuById(entityId) ?? {}
  if (!product) return []
  // A favourite can name a product or one of its SKUs. For a SKU, `chosen` is spread after the
  // product's row so that its id and picture win; otherwise it is `undefined` and spreads nothing.
  const chosen = sku && { mpId: sku.id, picUrl: sku.picture }
  return { ...goodsRow(product), ...chosen, mpStatus: product.isOffSale ? 1 : 0 }
}

const makePinHandler = (isPinned: boolean) =>
  needsLogin(({ member, body }) => {
    // Accepts a list in `entityIds` or a single `entityId`.
    const ids = toList(body.entityIds ?? body.entityId).map(Number)
    // Setting the flag on these rows changes the stored favourites, since filtering and reversing
    // copy the array but not its objects. Stores that the member doesn't follow are passed over.
    for (const favorite of favoritesOf(member, 'store'))
      if (ids.includes(favorite.entityId)) favorite.isPinned = isPinned
  })

export default defineServices({
  'GET /crm-web/frontapi/member/favorite/count/get': needsLogin(({ query, member }): FavoriteCount => ({
    articleCount: communityCountsOf(member.id, member).collectionNum,
    footStepCount: footprintsOf(member.id).filter(singleStoreFilter(query)).length,
    productCount: favoriteProductsOf(member, query).length,
    storeCount: favoritesOf(member, 'store').length,
  })),

  'GET /crm-web/frontapi/member/favorite/product/get': ({ query, member }) => {
    // A guest gets the answer 0 here, while the alternative at the end refuses guests.
    const own = member ? favoritesOf(member, 'product') : []
    return { isFavorite: own.some(({ entityId }) => entityId === Number(query.entityId)) ? 1 : 0 }
  },
  'GET /crm-web/frontapi/member/favorite/product/list': needsLogin(({ query, member }) => {
    // The name filter runs before paging, so a page is filled from matching rows alone. Without
    // `productName` the empty text matches any name.
    const rows = favoriteProductsOf(member, query).flatMap(favoriteProductRow)
    return pageResponse(
      rows.filter(({ mpName }) => mpName?.includes(query.productName ?? '')),
      query,
    )
  }),
  'POST /crm-web/frontapi/member/favorite/product/add': needsLogin(({ body, member }) =>
    addFavorites(member, 'product', [body.entityId]),
  ),
  'POST /crm-web/frontapi/member/favorite/product/batchAdd': needsLogin(({ body, member }) =>
    addFavorites(member, 'product', toList(body.entityIds)),
  ),
  'POST /crm-web/frontapi/member/favorite/product/delete': needsLogin(makeRemovalHandler('product')),

  'GET /crm-web/frontapi/member/favorite/store/list': needsLogin(({ query, member }) => {
    // The sort is stable, so pinned and other stores both keep the latest first. Following 1001,
    // 1003 and 1004 and pinning 1001 gives 1001, 1004, 1003.
    const rows = favoritesOf(member, 'store')
      .toSorted((a, b) => Number(b.isPinned ?? 0) - Number(a.isPinned ?? 0))
      .flatMap(({ entityId, isPinned }): FavoriteStore[] => {
        const store = storeById(entityId)
        // A store of another channel is left out only when the query names a channel.
        if (!store || (query.channelCode && store.channelCode !== query.channelCode)) return []
        const row = storeRow(store, query, member)
        return [
          { ...row, storeTypeStr: row.storeType, score: store.rate, isSpecialFocus: isPinned && 1 } as FavoriteStore,
        ]
      })
    return pageResponse(
      rows.filter(({ storeName }) => storeName?.includes(query.storeName ?? '')),
      query,
    )
  }),
  'POST /crm-web/frontapi/member/favorite/store/add': needsLogin(({ body, member }) =>
    addFavorites(member, 'store', [body.entityId]),
  ),
  'POST /crm-web/frontapi/member/favorite/store/delete': needsLogin(makeRemovalHandler('store')),
  'POST /crm-web/frontapi/member/favorite/store/special/add': makePinHandler(true),
  'POST /crm-web/frontapi/member/favorite/store/special/delete': makePinHandler(false),
})

export const alternatives = defineAlternatives({ 'GET /crm-web/frontapi/member/favorite/product/get': refuseGuests })
