import { shallowRef } from 'vue'
import {
  buyAgainProcessTypes,
  buyAgainResults,
  getCartAgainUpdate,
  unavailableGoodsStatuses,
  type OrderAgainResult,
} from '@/api/cart'
import { SearchPageType } from '@/api/codes/search'
import type { OrderRecord } from '@/api/my-order'
import { showModal, useMayStillOpen } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRouter } from '@/kit/pages'
import { productParams } from '@/shop/goods/product-params'
import { refuseOtherStore, getMapInfo, currentCart } from '@/store/shop'
import { pointsMallOrderPriceOf } from './order-amounts'

export type LeftOutGoods = NonNullable<OrderAgainResult['invalidItemList']>
/** If false, the shopper has reached the purchase limit for the product. */
export const isNoLongerSold = ({ status }: LeftOutGoods[number]) => status === unavailableGoodsStatuses.noLongerSold

/**
 * Returns the function `buyAgain`, which adds the goods of an order to the cart. If some of them can't be bought,
 * `OrderLeftOut` shows them as `leftOut`, and asks whether to add the rest.
 */
export function useBuyAgain() {
  const router = useRouter()
  const beginOpening = useMayStillOpen()
  const leftOut = shallowRef<{ goods: LeftOutGoods; answer: (agrees: boolean) => void }>()
  const confirmLeavingOut = (goods: LeftOutGoods) =>
    new Promise<boolean>((resolve) => (leftOut.value = { goods, answer: resolve })).finally(
      () => (leftOut.value = undefined),
    )

  async function buyAgain(order: OrderRecord) {
    const { orderCode, storeId, orders } = order
    if (refuseOtherStore(storeId)) return
    if (pointsMallOrderPriceOf(order)) {
      const { seriesParentId, storeMpId } = orders[0].items[0]
      const params = { ...productParams(storeMpId, seriesParentId), pageType: SearchPageType.points }
      return router.push({ name: 'ProductDetail', params })
    }

    const add = (choice?: { processType: number }) => getCartAgainUpdate({ ...cartAndAddress, orderCode, ...choice })
    let mayStillOpen = beginOpening()
    const { id = '', cityCode, latitude, longitude, provinceCode, regionCode } = getMapInfo()
    const addAddress = { cityCode, latitude, longitude, provinceCode, regionCode, userAddressId: id }
    const cartAndAddress = { ...currentCart(), addAddress }
    let { data } = await add()
    if (data.invalidType === buyAgainResults.some) {
      if (!(await confirmLeavingOut(data.invalidItemList ?? []))) return
      mayStillOpen = beginOpening()
      data = (await add({ processType: buyAgainProcessTypes.addTheRest })).data
    }
    const { invalidType, invalidItemList = [] } = data
    // When the rest has been added, some services respond with `some` again.
    if (invalidType !== buyAgainResults.none)
      return mayStillOpen() ? router.pushTab('Cart') : showToast({ title: '商品已加入购物车' })
    const reason = invalidItemList.some(isNoLongerSold) ? '订单商品已全部失效' : '订单商品已全部达到限定数量'
    const content = `${reason}，再看看其他商品吧`
    if (mayStillOpen()) showModal({ content, confirmText: '确定' })
    else showToast({ title: content })
  }

  return { buyAgain, leftOut }
}
