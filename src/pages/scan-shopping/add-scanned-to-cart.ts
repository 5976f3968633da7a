import { businessTypes } from '@/api/codes/cart'
import { cardAdd } from '@/api/product'
import { showToast } from '@/kit/feedback'
import { getMapInfo } from '@/store/shop'
import { minCache } from '@/utils/min-cache'

/** Adds the product with this barcode to the cart of the store that the shopper is in. */
export async function addScannedToCart(barcode: string): Promise<void> {
  const { provinceCode, cityCode, regionCode, latitude, longitude } = getMapInfo()
  const storeId = minCache.get('store')!.storeId!
  await cardAdd({
    addAddress: { provinceCode, cityCode, regionCode, latitude, longitude },
    businessType: businessTypes.scan,
    refId: storeId,
    detail: { barcode, storeId },
  })
  showToast({ title: '商品已成功加入购物车!' })
}
