import { makerStatuses } from '@/api/codes/earning'
import type { MakerFollowCount, MakerInfo, MakerShopGoods } from '@/api/maker'
import { listOf, needsLogin, paged, refuse, services, type Call } from '../service'
import {
  categories,
  dropRows,
  goodsOf,
  members,
  nextId,
  now,
  saveShopWindowVisit,
  ordersThrough,
  totalNum,
  windowGoods,
  type Member,
  type WindowGoods,
} from '../world'
import { goodsRow } from './product/info'

const productOf = ({ productId }: WindowGoods) => goodsOf(productId)!.product

function row(entry: WindowGoods): MakerShopGoods {
  const { mpName: productName, ...goods } = goodsRow(productOf(entry))
  return { ...goods, productName, id: entry.id, merchantId: goods.storeId, sortIndex: entry.pinnedAt && 1 }
}

/**
 * Sort orders of a maker's shop window. `true` puts the best sellers, the lowest prices or the newest goods first,
 * `false` puts them last.
 */
const orders: Record<string, (entry: WindowGoods) => number> = {
  realVolume4saleSort: (entry) => -productOf(entry).monthlySales,
  priceSort: (entry) => productOf(entry).skus[0].price,
  createTimeSort: ({ addedAt }) => -addedAt,
}

function windowOf({ body, member }: Call) {
  if (body.mpIds) {
    const ids = listOf(body.mpIds).map(Number)
    return windowGoods.filter((entry) => entry.memberId === member?.id && ids.includes(entry.productId))
  }
  const name = String(body.chineseName ?? '').trim()
  const found = windowGoods.filter((entry) => {
    const product = productOf(entry)
    const isWanted = !body.firstCategoryId || product.categoryIds.includes(Number(body.firstCategoryId))
    return entry.memberId === Number(body.userId) && isWanted && product.name.includes(name) && !product.isOffSale
  })
  const sorting = Object.keys(orders).find((order) => typeof body[order] === 'boolean') ?? 'createTimeSort'
  const direction = body[sorting] === false ? -1 : 1
  return found
    .toSorted((a, b) => direction * (orders[sorting](a) - orders[sorting](b)))
    .toSorted((a, b) => (b.pinnedAt ?? 0) - (a.pinnedAt ?? 0))
}

function ownEntry(member: Member, id: unknown) {
  const entry = windowGoods.find((one) => one.id === Number(id) && one.memberId === member.id)
  if (!entry) throw refuse('该商品已不在橱窗中')
  return entry
}

const makerBy = (id: unknown) => members.find((member) => member.id === Number(id) && member.makerNum)

export default services({
  'GET /back-product-web/frontapi/category/getBackFirstCategory': () =>
    categories.filter(({ level }) => level === 1).map(({ id, name }) => ({ id, name })),

  // Returns a maker's public profile. It has the nickname and not the name on the identity card.
  'GET /agent-web/api/makerApi/getMakerByUserId': ({ query }): MakerInfo => {
    const maker = makerBy(query.userId)
    if (!maker) throw refuse('橱窗不存在')
    const { id, makerNum, makerStatus = 0, headPicUrl, nickname } = maker
    return { id, makerNum, makerStatus, headPicUrl, name: nickname, nickname }
  },
  'POST /agent-web/api/makerApi/countFollow': ({ body }): MakerFollowCount => {
    const sold = ordersThrough(Number(body.userId))
    return {
      buyPeopleNum: new Set(sold.map(({ memberId }) => memberId)).size,
      buyProductNum: totalNum(sold.flatMap(({ lines }) => lines)),
    }
  },
  'POST /agent-web/api/makerApi/makerProductQuery': (call) => paged(windowOf(call), call.body, row),

  'POST /agent-web/api/makerApi/makerProductAdd': needsLogin(({ body, member }) => {
    if (member.makerStatus !== makerStatuses.active) throw refuse('通过创客认证后才能添加商品')
    const product = goodsOf(body.mpId)?.product
    if (!product || product.isOffSale) throw refuse('商品已下架')
    if (windowGoods.some((one) => one.memberId === member.id && one.productId === product.id))
      throw refuse('该商品已在橱窗中')
    windowGoods.push({ id: nextId(windowGoods), memberId: member.id, productId: product.id, addedAt: now() })
  }),
  'POST /agent-web/api/makerApi/makerProductTop': needsLogin(({ body, member }) => {
    ownEntry(member, body.id).pinnedAt = now()
  }),
  'POST /agent-web/api/makerApi/makerProductCancelTop': needsLogin(({ body, member }) => {
    ownEntry(member, body.id).pinnedAt = undefined
  }),
  'POST /agent-web/api/makerApi/deleteMakerProduct': needsLogin(({ body, member }) => {
    const entry = ownEntry(member, body.id)
    dropRows(windowGoods, (one) => one === entry)
  }),

  'POST /agent-web/api/makerApi/makerFootStepAdd': ({ body, member }) => {
    const maker = makerBy(body.userId)
    if (maker && member && maker !== member) saveShopWindowVisit(maker.id, member.id, body.mpId)
  },
})
