import { shallowRef } from 'vue'
import { againProcessTypes, againResults, getCartAgainUpdate, leftOutStatuses, type OrderAgainResult } from '@/api/cart'
import { SearchPageType } from '@/api/codes/search'
import type { OrderRecord } from '@/api/my-order'
import { showModal, useAwaited } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRouter } from '@/kit/pages'
import { productParams } from '@/shop/goods/product-params'
import { needOtherStore, getMapInfo, shownCart } from '@/store/shop'
import { pointsPrice } from './own-money'

export type LeftOutGoods = NonNullable<OrderAgainResult['invalidItemList']>
/** No longer on sale; of the others the shopper has bought as many as one may. */
export const isGone = ({ status }: LeftOutGoods[number]) => status === leftOutStatuses.noLongerSold

/**
 * Puts the goods of an order into the cart once more. Those that can't be had are in `leftOut`, for `OrderLeftOut`;
 * `buyAgain` then takes the others.
 */
export function useBuyAgain() {
  const router = useRouter()
  const startWaiting = useAwaited()
  const leftOut = shallowRef<LeftOutGoods>()

  async function buyAgain(order: OrderRecord) {
    const { orderCode, storeId, orders } = order
    if (needOtherStore(storeId)) return
    if (pointsPrice(order)) {
      const { seriesParentId, storeMpId } = orders[0].items[0]
      const params = { ...productParams(storeMpId, seriesParentId), pageType: SearchPageType.points }
      return router.push({ name: 'ProductDetail', params })
    }

    const processType = leftOut.value && againProcessTypes.addTheRest
    const isAwaited = startWaiting()
    const { id = '', cityCode, latitude, longitude, provinceCode, regionCode } = getMapInfo()
    const addAddress = { cityCode, latitude, longitude, provinceCode, regionCode, userAddressId: id }
    const place = { ...shownCart(), addAddress }
    const { data } = await getCartAgainUpdate({ ...place, orderCode, ...(processType && { processType }) })
    const { invalidType, invalidItemList = [] } = data
    // Some services name those that are left out again when the others are in the cart.
    const isAdded = invalidType === againResults.all || (invalidType === againResults.some && !!processType)
    leftOut.value = invalidType === againResults.some && !isAdded ? invalidItemList : undefined
    if (isAdded) return isAwaited() ? router.pushTab('Cart') : showToast({ title: '商品已加入购物车' })
    if (invalidType !== againResults.none) return
    const reason = invalidItemList.some(isGone) ? '订单商品已全部失效' : '订单商品已全部达到限定数量'
    const content = `${reason}，再看看其他商品吧`
    if (isAwaited()) showModal({ content, confirmText: '确定' })
    else showToast({ title: content })
  }

  return { buyAgain, leftOut }
}
