import { productParts } from '@/api/codes/product'
import { getProductInfo } from '@/api/product'
import { getStoreDetail, type StoreDetail } from '@/api/store'
import type { Id } from '@/api/types'
import { confirm } from '@/hooks'
import { router } from '@/kit/pages'
import { isSingleStore, isSoldInThisShop, saveChosenStore } from '@/store/shop'
import { minCache } from '@/utils/min-cache'

/**
 * In an app that shows a single store, switches to the store that sells the product, after asking the shopper. Returns
 * false if the shopper declines or leaves the page. The product must not be bought then.
 */
export async function switchToStoreIfNeeded(storeId?: Id): Promise<boolean> {
  if (!storeId || isSoldInThisShop(storeId)) return true
  const page = router.pages.at(-1)
  const store: Partial<StoreDetail> = (await getStoreDetail({ storeId })).data ?? {}
  if (page?.isClosed) return false
  const content = `该商品由“${store.storeName ?? '其他门店'}”出售，切换到这家门店选购吗？`
  const hasOther = !!minCache.get('store')?.storeId
  if (hasOther && !(await confirm({ content, confirmText: '切换门店' }))) return false
  saveChosenStore({ ...store, storeId, address: store.addressTagAddress })
  return true
}

/** Does the same as `switchToStoreIfNeeded` for a product whose store isn't known yet. */
export async function switchToStoreOfProductIfNeeded(mpId: Id): Promise<boolean> {
  if (!isSingleStore()) return true
  const { data } = await getProductInfo({ mpId, type: productParts.kind })
  return switchToStoreIfNeeded(data?.productVO?.storeId)
}
