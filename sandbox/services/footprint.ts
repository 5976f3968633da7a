/*
 * Records which products a member has viewed and serves them as a list of footprints. Adding and
 * deleting change the shared `footprints`, and the list turns each stored row into what the app
 * shows at the moment of the request, so price-dependent stock and sale status are current. The
 * alternative response describes the same rows with other conventions for `parentId` and the date.
 */
import type { Footprint as FootprintRow } from '@/api/footprint'
import { toList, needsLogin, defineAlternatives, pageResponse, defineServices } from '../service'
import {
  dropRows,
  footprints,
  footprintsOf,
  productAndSkuById,
  singleStoreFilter,
  saveFootprint,
  priceOf,
  timeText,
  type Footprint,
} from '../world'
import { productTypeOf } from './product/info'

function footprintRow({ id, mpId, businessType, seenAt }: Footprint): FootprintRow[] {
  // `mpId` may be the id of a product or of a SKU. If no SKU is found for it, the product's first
  // one supplies the picture, stock and `storeMpId`.
  const { product, sku = product?.skus[0] } = productAndSkuById(mpId) ?? {}
  // The empty array makes `flatMap` skip footprints whose product can't be found.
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
      typeOfProduct: productTypeOf(product),
      canAddCart: stock > 0 && !product.isOffSale,
      storeId: product.storeId,
    },
  ]
}

export const alternatives = defineAlternatives({
  'GET /crm-web/frontapi/myfootprint/browse/list'({ data }) {
    for (const row of data) {
      // In this form, 0 marks a footprint left on the product itself and not on one of its SKUs.
      if (row.parentId === row.mpId) row.parentId = 0
      // The day becomes a number of milliseconds at midnight in UTC+8, so 2024-05-02 stands for
      // 16:00 UTC on 1 May.
      row.browsingTime = Date.parse(`${row.browsingTime} 00:00+08:00`)
    }
  },
})

export default defineServices({
  'POST /crm-web/frontapi/myfootprint/browse/add': ({ body, member }) => {
    // A guest's view is accepted without being saved. A missing business type counts as 0.
    if (member) saveFootprint(member.id, Number(body.mpId), Number(body.businessType ?? 0))
  },
  'GET /crm-web/frontapi/myfootprint/browse/list': needsLogin(({ query, member }) =>
    pageResponse(footprintsOf(member.id).filter(singleStoreFilter(query)).flatMap(footprintRow), query),
  ),
  'POST /crm-web/frontapi/myfootprint/browse/delete': needsLogin(({ body, member }) => {
    // These are ids of footprints, not of products. The member is compared too, so another
    // member's rows stay.
    const ids = toList(body.ids).map(Number)
    dropRows(footprints, (row) => row.memberId === member.id && ids.includes(row.id))
  }),
})
