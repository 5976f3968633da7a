import type { FavoriteStore } from '@/api/favorite'
import type { FavoriteCount } from '@/api/member'
import {
  listOf,
  needsLogin,
  defineAlternatives,
  paged,
  refuse,
  refusesGuests,
  services,
  type MemberCall,
} from '../service'
import { dropRows, favorites, footprintsOf, goodsOf, isShownIn, storeOf, type Favorite, type Member } from '../world'
import { countsOf } from './common'
import { goodsRow } from './product/info'
import { storeRow } from './store/info'

type Kind = Favorite['kind']

/** Returns the member's favourites of one kind, newest first. */
const favoritesOf = ({ id }: Member, kind: Kind) =>
  favorites.filter((favorite) => favorite.memberId === id && favorite.kind === kind).toReversed()

/** Returns the member's favourite products. A single-store app shows only the products of its own store. */
const productsOf = (member: Member, query: Record<string, unknown>) => {
  const isShown = isShownIn(query)
  return favoritesOf(member, 'product').filter(({ entityId: productId }) => isShown({ productId }))
}

/** Adds favourites. Those that the member already has are not added twice. */
function add({ id: memberId }: Member, kind: Kind, ids: unknown[]) {
  for (const entityId of ids.map(Number)) {
    if (!(kind === 'store' ? storeOf(entityId) : goodsOf(entityId))) throw refuse('内容不存在或已下架')
    const isOne = (row: Favorite) => row.memberId === memberId && row.kind === kind && row.entityId === entityId
    if (!favorites.some(isOne)) favorites.push({ memberId, kind, entityId })
  }
}

const drop =
  (kind: Kind) =>
  ({ member, body }: MemberCall) => {
    const ids = listOf(body.entityIds).map(Number)
    dropRows(favorites, (row) => row.memberId === member.id && row.kind === kind && ids.includes(row.entityId))
  }

function productRow({ entityId }: Favorite) {
  const { product, sku } = goodsOf(entityId) ?? {}
  if (!product) return []
  const chosen = sku && { mpId: sku.id, picUrl: sku.picture }
  return { ...goodsRow(product), ...chosen, mpStatus: product.isOffSale ? 1 : 0 }
}

const pin = (isPinned: boolean) =>
  needsLogin(({ member, body }) => {
    const ids = listOf(body.entityIds ?? body.entityId).map(Number)
    for (const favorite of favoritesOf(member, 'store'))
      if (ids.includes(favorite.entityId)) favorite.isPinned = isPinned
  })

export default services({
  'GET /crm-web/frontapi/member/favorite/count/get': needsLogin(({ query, member }): FavoriteCount => ({
    articleCount: countsOf(member.id, member).collectionNum,
    footStepCount: footprintsOf(member.id).filter(isShownIn(query)).length,
    productCount: productsOf(member, query).length,
    storeCount: favoritesOf(member, 'store').length,
  })),

  'GET /crm-web/frontapi/member/favorite/product/get': ({ query, member }) => {
    const own = member ? favoritesOf(member, 'product') : []
    return { isFavorite: own.some(({ entityId }) => entityId === Number(query.entityId)) ? 1 : 0 }
  },
  'GET /crm-web/frontapi/member/favorite/product/list': needsLogin(({ query, member }) => {
    const rows = productsOf(member, query).flatMap(productRow)
    return paged(
      rows.filter(({ mpName }) => mpName?.includes(query.productName ?? '')),
      query,
    )
  }),
  'POST /crm-web/frontapi/member/favorite/product/add': needsLogin(({ body, member }) =>
    add(member, 'product', [body.entityId]),
  ),
  'POST /crm-web/frontapi/member/favorite/product/batchAdd': needsLogin(({ body, member }) =>
    add(member, 'product', listOf(body.entityIds)),
  ),
  'POST /crm-web/frontapi/member/favorite/product/delete': needsLogin(drop('product')),

  'GET /crm-web/frontapi/member/favorite/store/list': needsLogin(({ query, member }) => {
    const rows = favoritesOf(member, 'store')
      .toSorted((a, b) => Number(b.isPinned ?? 0) - Number(a.isPinned ?? 0))
      .flatMap(({ entityId, isPinned }): FavoriteStore[] => {
        const store = storeOf(entityId)
        if (!store || (query.channelCode && store.channelCode !== query.channelCode)) return []
        const row = storeRow(store, query, member)
        return [
          { ...row, storeTypeStr: row.storeType, score: store.rate, isSpecialFocus: isPinned && 1 } as FavoriteStore,
        ]
      })
    return paged(
      rows.filter(({ storeName }) => storeName?.includes(query.storeName ?? '')),
      query,
    )
  }),
  'POST /crm-web/frontapi/member/favorite/store/add': needsLogin(({ body, member }) =>
    add(member, 'store', [body.entityId]),
  ),
  'POST /crm-web/frontapi/member/favorite/store/delete': needsLogin(drop('store')),
  'POST /crm-web/frontapi/member/favorite/store/special/add': pin(true),
  'POST /crm-web/frontapi/member/favorite/store/special/delete': pin(false),
})

export const alternatives = defineAlternatives({ 'GET /crm-web/frontapi/member/favorite/product/get': refusesGuests })
