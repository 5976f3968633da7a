import { orFail } from '@/api/ask'
import { getDetailInfo, type OrderItem } from '@/api/my-order'
import { orderStatus } from '@/api/order-status'
import { showModal } from '@/hooks'
import { useRouter } from '@/kit/pages'
import { serverNow } from '@/utils/server-clock'
import { serverTime } from '@/utils/server-time'

export const tooLate = '抱歉，您已错过申请售后时效，如有商品问题可选择联系客服'

/** The lines of an order that can be returned; one of which only a part was sent is in both lists. */
export async function findSellGoods(orderCode: string, soItemId?: OrderItem['soItemId']) {
  const { data: order } = await getDetailInfo({ orderCode, flag: 'fdpimcsr' }).then(orFail)
  const lines = order.orders
    .flatMap(({ items }) => items)
    .filter((item) => !soItemId || String(item.soItemId) === String(soItemId))
  const [noShipped, shipped] = [(type: number) => type === 1, (type: number) => type > 1].map((isWanted) =>
    lines.flatMap((item) => {
      const isCancelled = item.itemStatus === orderStatus.cancelled && !isWanted(1)
      const open = item.supportedReturnTypes?.find(({ type }) => isWanted(type))
      if (!open || isCancelled) return []
      return { ...item, productItemNum: open.availableReturnProductItemNum || item.productItemNum }
    }),
  )
  const dates = Object.values(order.latestReturnDates ?? {})
  return { noShipped, shipped, isTooLate: dates.some((date) => date && serverTime(date) < serverNow()) }
}

/** Starts the return of an order or of one of its lines. Who has nothing to choose from goes on to the next page. */
export function useSellGoods() {
  const router = useRouter()
  return async function startReturn(orderCode: string, soItemId?: OrderItem['soItemId']) {
    const { noShipped, shipped, isTooLate } = await findSellGoods(orderCode, soItemId)
    const goods = [...noShipped, ...shipped]
    if (isTooLate) return showModal({ title: '', content: tooLate })
    if (!goods.length) return showModal({ title: '温馨提示', content: '暂无售后商品！', confirmText: '确定' })
    if (goods.length > 1) return router.push({ name: 'MyOrderProductChoose', params: { orderCode, soItemId } })
    const params = { orderCode, soItemId: goods[0].soItemId, shipStatus: noShipped.length ? 1 : 2 }
    return router.push({ name: 'MyOrderMethod', params })
  }
}
