import { hour, now, startOfDay } from '../tools/clock'
import { productAndSkuById, products } from '../goods/goods'
import { pointsPriceOf } from '../goods/points-mall'
import { nextId, table } from '../tools/table'

/** Product that a member has looked at. There is one record per product and day. */
export interface Footprint {
  id: number
  memberId: number
  productId: number
  /** Id of the product or SKU that the member has looked at last. */
  mpId: number
  /** Place where the member has seen the product: one of `footprintTypes`. 0: the shop, 120: the points mall. */
  businessType: number
  seenAt: number
}

export const footprints = table<Footprint>('footprints', () =>
  products
    .filter((_, index) => index % 17 === 3)
    .map((product, index) => ({
      id: index + 1,
      memberId: 10001,
      productId: product.id,
      mpId: product.id,
      businessType: index % 3 === 1 && pointsPriceOf(product) ? 120 : 0,
      seenAt: now() - (index + 1) * 7 * hour,
    })),
)

export const footprintsOf = (memberId: number) =>
  footprints.filter((footprint) => footprint.memberId === memberId).toSorted((a, b) => b.seenAt - a.seenAt)

export function saveFootprint(memberId: number, mpId: number, businessType: number) {
  const productId = productAndSkuById(mpId)?.product.id
  if (!productId) return
  const same = footprints.find(
    (row) => row.memberId === memberId && row.productId === productId && startOfDay(row.seenAt) === startOfDay(),
  )
  if (same) Object.assign(same, { mpId, businessType, seenAt: now() })
  else footprints.push({ id: nextId(footprints), memberId, productId, mpId, businessType, seenAt: now() })
}
