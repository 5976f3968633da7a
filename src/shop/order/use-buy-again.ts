import { getCartAgainUpdate } from '@/api/cart'
import type { OrderRecord } from '@/api/my-order'
import { confirm, showModal } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRouter } from '@/kit/pages'
import { getMapInfo } from '@/router/position-service'
import { businessTypes, isSoldHere } from '@/store/shop'
import { guidActivityPlatform as activityPlatform } from '@/utils/platform'

const titles = {
  gone: '以下商品已失效，将加车其余商品',
  limited: '以下商品已达限购数量，将加车其余商品',
  both: '以下商品暂时无法购买，将加车其余商品',
}

/** Puts the goods of an order into the cart once more, and asks first when some can't be had. */
export function useBuyAgain() {
  const router = useRouter()

  return async function buyAgain({ orderCode, storeId, pmUsedPoints, orderSource, orders }: OrderRecord) {
    if (!isSoldHere(storeId)) return showToast({ title: '该商品在当前门店不可售' })
    if (pmUsedPoints && ![0, 20, 21].includes(orderSource)) {
      const { seriesParentId, storeMpId } = orders[0].items[0]
      return router.push({ name: 'ProductDetail', params: { mpId: seriesParentId ?? storeMpId, pageType: 18 } })
    }

    const { id = '', cityCode, latitude, longitude, provinceCode, regionCode } = await getMapInfo()
    const addAddress = { cityCode, latitude, longitude, provinceCode, regionCode, userAddressId: id }
    const order = { businessType: businessTypes.mall, activityPlatform, orderCode, addAddress }
    const { invalidType, invalidItemList = [] } = (await getCartAgainUpdate(order)).data
    const gone = invalidItemList.filter(({ status }) => status === 1)
    if (invalidType === 2) {
      const reason = gone.length ? '订单商品已全部失效' : '订单商品已全部达到限定数量'
      return showModal({ content: `${reason}，再看看其他商品吧`, confirmText: '确定' })
    }
    if (invalidType === 1) {
      const kind = !gone.length ? 'limited' : gone.length < invalidItemList.length ? 'both' : 'gone'
      const content = invalidItemList.map(({ chineseName, num }) => `${chineseName} x${num}`).join('，')
      if (!(await confirm({ showTitle: true, title: titles[kind], content }))) return
      await getCartAgainUpdate({ ...order, processType: 2 })
    }
    await router.pushTab('Cart')
  }
}
