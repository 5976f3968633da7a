import type { Footprint as FootprintRow } from '@/api/footprint'
import { listOf, needsLogin, defineAlternatives, paged, services } from '../service'
import {
  dropRows,
  footprints,
  footprintsOf,
  goodsOf,
  isShownIn,
  leaveFootprint,
  priceOf,
  timeText,
  type Footprint,
} from '../world'
import { kindOf } from './product/info'

function footprintRow({ id, mpId, businessType, seenAt }: Footprint): FootprintRow[] {
  const { product, sku = product?.skus[0] } = goodsOf(mpId) ?? {}
  if (!product || !sku) return []
  const { stock } = priceOf(product, sku)
  return [
    {
      id,
      mpId,
      parentId: product.id,
      storeMpId: sku.id,
      itemId: product.id,
      businessType,
      browsingTime: timeText(seenAt).slice(0, 10),
      mpPicUrl: sku.picture,
      mpName: product.name,
      stockNum: stock,
      mpStatus: product.isOffSale ? 1 : 0,
      typeOfProduct: kindOf(product),
      canAddCart: stock > 0 && !product.isOffSale,
      storeId: product.storeId,
    },
  ]
}

export const alternatives = defineAlternatives({
  'GET /crm-web/frontapi/myfootprint/browse/list'({ data }) {
    for (const row of data) {
      if (row.parentId === row.mpId) row.parentId = 0
      row.browsingTime = Date.parse(`${row.browsingTime} 00:00+08:00`)
    }
  },
})

export default services({
  'POST /crm-web/frontapi/myfootprint/browse/add': ({ body, member }) => {
    if (member) leaveFootprint(member.id, Number(body.mpId), Number(body.businessType ?? 0))
  },
  'GET /crm-web/frontapi/myfootprint/browse/list': needsLogin(({ query, member }) =>
    paged(footprintsOf(member.id).filter(isShownIn(query)).flatMap(footprintRow), query),
  ),
  'POST /crm-web/frontapi/myfootprint/browse/delete': needsLogin(({ body, member }) => {
    const ids = listOf(body.ids).map(Number)
    dropRows(footprints, (row) => row.memberId === member.id && ids.includes(row.id))
  }),
})
