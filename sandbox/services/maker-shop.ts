/*
 * Answers requests about a maker's shop window: the public profile, the sales counts, the list of
 * goods, and the changes a maker makes to it. The handlers share the `shopWindowGoods` rows, which
 * link a member to a product by id. A list request passes through requestedShopWindowGoods, which
 * filters and sorts, and then shopWindowRow, which shapes each row. Pinning, unpinning and
 * deleting first go through ownShopWindowEntry, so a member can't change another member's row.
 */
import { makerStatuses } from '@/api/codes/earning'
import type { MakerFollowCount, MakerInfo, MakerShopGoods } from '@/api/maker'
import { toList, needsLogin, pageResponse, refuse, defineServices, type Call } from '../service'
import {
  categories,
  dropRows,
  productAndSkuById,
  members,
  nextId,
  now,
  saveShopWindowVisit,
  ordersWithMakerEarnings,
  totalPieces,
  shopWindowGoods,
  type Member,
  type ShopWindowGoods,
} from '../world'
import { goodsRow } from './product/info'

/**
 * The product of an entry must exist, because a failed lookup would throw here. makerProductAdd
 * looks the product up before it adds a row.
 */
const productOfEntry = ({ productId }: ShopWindowGoods) => productAndSkuById(productId)!.product

function shopWindowRow(entry: ShopWindowGoods): MakerShopGoods {
  const { mpName: productName, ...goods } = goodsRow(productOfEntry(entry))
  // The entry's id follows the spread so that it replaces any id of the goods; pinning and
  // deleting find the row by it. `sortIndex` is 1 for a pinned entry and undefined otherwise.
  return { ...goods, productName, id: entry.id, merchantId: goods.storeId, sortIndex: entry.pinnedAt && 1 }
}

/**
 * Values by which a maker's shop window can be sorted, by field of the request. If the field is `true`, the best
 * sellers, the lowest prices or the newest goods come first. If it is `false`, they come last.
 */
const sortValues: Record<string, (entry: ShopWindowGoods) => number> = {
  // The sort is ascending, so sales are negated: 300 and 50 become -300 and -50, and 300 comes
  // first.
  realVolume4saleSort: (entry) => -productOfEntry(entry).monthlySales,
  priceSort: (entry) => productOfEntry(entry).skus[0].price,
  createTimeSort: ({ addedAt }) => -addedAt,
}

function requestedShopWindowGoods({ body, member }: Call) {
  // Tells which of the given products are in the logged-in member's own window. The filters and
  // the sorting below don't apply to this answer.
  if (body.mpIds) {
    const ids = toList(body.mpIds).map(Number)
    return shopWindowGoods.filter((entry) => entry.memberId === member?.id && ids.includes(entry.productId))
  }
  const name = String(body.chineseName ?? '').trim()
  const found = shopWindowGoods.filter((entry) => {
    const product = productOfEntry(entry)
    const isInCategory = !body.firstCategoryId || product.categoryIds.includes(Number(body.firstCategoryId))
    return entry.memberId === Number(body.userId) && isInCategory && product.name.includes(name) && !product.isOffSale
  })
  // If several sort fields are sent, the first one in the order of `sortValues` wins. Without any,
  // the newest goods come first, since only an explicit `false` reverses the direction.
  const sorting = Object.keys(sortValues).find((order) => typeof body[order] === 'boolean') ?? 'createTimeSort'
  const direction = body[sorting] === false ? -1 : 1
  // Sorting is stable, so the second pass lifts pinned entries to the front, latest pin first, and
  // keeps the first pass's order among the unpinned, which all count as 0.
  return found
    .toSorted((a, b) => direction * (sortValues[sorting](a) - sortValues[sorting](b)))
    .toSorted((a, b) => (b.pinnedAt ?? 0) - (a.pinnedAt ?? 0))
}

function ownShopWindowEntry(member: Member, id: unknown) {
  const entry = shopWindowGoods.find((one) => one.id === Number(id) && one.memberId === member.id)
  if (!entry) throw refuse('该商品已不在橱窗中')
  return entry
}

const makerByMemberId = (id: unknown) => members.find((member) => member.id === Number(id) && member.makerNum)

export default defineServices({
  'GET /back-product-web/frontapi/category/getBackFirstCategory': () =>
    categories.filter(({ level }) => level === 1).map(({ id, name }) => ({ id, name })),

  // Returns a maker's public profile. It has the nickname and not the name on the identity card.
  'GET /agent-web/api/makerApi/getMakerByUserId': ({ query }): MakerInfo => {
    const maker = makerByMemberId(query.userId)
    if (!maker) throw refuse('橱窗不存在')
    const { id, makerNum, makerStatus = 0, headPicUrl, nickname } = maker
    return { id, makerNum, makerStatus, headPicUrl, name: nickname, nickname }
  },
  'POST /agent-web/api/makerApi/countFollow': ({ body }): MakerFollowCount => {
    const sold = ordersWithMakerEarnings(Number(body.userId))
    return {
      buyPeopleNum: new Set(sold.map(({ memberId }) => memberId)).size,
      buyProductNum: totalPieces(sold.flatMap(({ lines }) => lines)),
    }
  },
  'POST /agent-web/api/makerApi/makerProductQuery': (call) =>
    pageResponse(requestedShopWindowGoods(call), call.body, shopWindowRow),

  'POST /agent-web/api/makerApi/makerProductAdd': needsLogin(({ body, member }) => {
    if (member.makerStatus !== makerStatuses.active) throw refuse('通过创客认证后才能添加商品')
    const product = productAndSkuById(body.mpId)?.product
    if (!product || product.isOffSale) throw refuse('商品已下架')
    if (shopWindowGoods.some((one) => one.memberId === member.id && one.productId === product.id))
      throw refuse('该商品已在橱窗中')
    shopWindowGoods.push({ id: nextId(shopWindowGoods), memberId: member.id, productId: product.id, addedAt: now() })
  }),
  'POST /agent-web/api/makerApi/makerProductTop': needsLogin(({ body, member }) => {
    // Pinning an entry again renews the time and so moves it above the other pinned ones.
    ownShopWindowEntry(member, body.id).pinnedAt = now()
  }),
  'POST /agent-web/api/makerApi/makerProductCancelTop': needsLogin(({ body, member }) => {
    ownShopWindowEntry(member, body.id).pinnedAt = undefined
  }),
  'POST /agent-web/api/makerApi/deleteMakerProduct': needsLogin(({ body, member }) => {
    const entry = ownShopWindowEntry(member, body.id)
    dropRows(shopWindowGoods, (one) => one === entry)
  }),

  'POST /agent-web/api/makerApi/makerFootStepAdd': ({ body, member }) => {
    // Visits without login and makers' visits to their own window are skipped without an error.
    const maker = makerByMemberId(body.userId)
    if (maker && member && maker !== member) saveShopWindowVisit(maker.id, member.id, body.mpId)
  },
})
