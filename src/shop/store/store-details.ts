import type { CmsStoreCard } from '@/api/cms'
import { commonStoreTagList } from '@/api/common'
import { searchResultMpPriceStockList } from '@/api/price'
import { salesChannels } from '@/api/codes/store'
import { storeSearchInfoList } from '@/api/store'
import type { PositionInfo } from '@/api/types'
import { priceQueryFor } from '@/store/shop'
import { GoodsPriceModel } from '@/utils/goods-price'
import { assignByKey } from '@/shop/block/assign-by-key'
import { sameId } from '@/utils/same-id'
import type { StoreSettings } from './use-store-style'

/**
 * Returns stores without delivery terms and without prices for their products. Both are loaded from other services
 * afterwards.
 */
export const storesWithoutDetails = (stores: CmsStoreCard[] | null | undefined): CmsStoreCard[] =>
  (stores ?? []).map((store) => ({
    ...store,
    minPrice: store.channelCode === salesChannels.nearby ? undefined : '',
    distributionPrice: '',
    productList: store.productList?.map((product) => ({ ...product, ...new GoodsPriceModel() })),
  }))

/** Loads delivery terms and prices, and writes them onto the stores when they arrive. Missing data stay empty. */
export async function addDeliveryAndPrices(stores: CmsStoreCard[], position: PositionInfo, { style }: StoreSettings) {
  // Loads nothing for signboards (2) and for the strip that scrolls sideways (5), which show neither delivery terms nor
  // prices.
  if (style === 2 || style === 5) return
  await Promise.all([addDeliveryTerms(stores, position), addProductPrices(stores)])
}

/**
 * Loads the delivery terms of nearby stores and writes them onto the rows. The rows are stores, or products with the id
 * of their store.
 */
export async function addDeliveryTerms(
  stores: Pick<CmsStoreCard, 'storeId' | 'channelCode'>[],
  { longitude, latitude }: PositionInfo,
): Promise<void> {
  const nearbyStores = stores.filter(({ channelCode }) => channelCode === salesChannels.nearby)
  const storeIdList = [...new Set(nearbyStores.map(({ storeId }) => storeId))]
  if (!storeIdList.length) return
  const { data } = await storeSearchInfoList({ storeIdList, longitude, latitude })
  const fees = data.map(({ id, minPrice, distributionPrice, distributionPriceType }) => ({
    id,
    minPrice: minPrice ?? '',
    distributionPrice: distributionPrice ?? '',
    ...(distributionPriceType && { distributionPriceType }),
  }))
  assignByKey(stores, 'storeId', fees, 'id')
}

export async function addProductPrices(stores: CmsStoreCard[]): Promise<void> {
  const products = stores.flatMap(({ productList }) => productList ?? [])
  if (!products.length) return
  const { data } = await searchResultMpPriceStockList({ ids: products.map(({ mpId }) => mpId), ...priceQueryFor() })
  assignByKey(products, 'mpId', data, 'mpId')
}

/** Loads the promotions of stores that a service has sent without them. */
export async function addPromotionTags(stores: CmsStoreCard[]): Promise<void> {
  if (!stores.length) return
  const ids = stores.map(({ storeId }) => storeId)
  const { data } = await commonStoreTagList({ ids })
  const tags = ids.map((id) => ({
    id,
    optionTagList: data.find((one) => sameId(one.id, id))?.optionTagList,
  }))
  assignByKey(
    stores,
    'storeId',
    tags.map(({ id, optionTagList = [] }) => ({ id, optionTagList })),
    'id',
  )
}
