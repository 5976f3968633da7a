import { watch } from 'vue'
import { requireData } from '@/api/requests'
import { orderStatus } from '@/api/codes/order'
import { returnTypes, shipStatuses } from '@/api/codes/return'
import { getDetailInfo, type OrderItem } from '@/api/my-order'
import { showModal, useMayStillOpen, useHasLeft } from '@/hooks'
import { router as pageStack, useRouter, type PageName } from '@/kit/pages'
import { groupBy } from '@/utils/group-by'
import { sameId } from '@/utils/same-id'
import { serverNow } from '@/utils/server-clock'
import { parseServerTime } from '@/utils/server-time'
import { toEndOfDay } from '@/utils/to-end-of-day'

export const tooLateMessage = '抱歉，您已错过申请售后时效，如有商品问题可选择联系客服'

/**
 * Returns the types of return that are possible for an order line. A type is impossible if it has 0 pieces left, but
 * not if the number of pieces is missing.
 */
export const possibleReturnTypesOf = ({ supportedReturnTypes = [] }: Pick<OrderItem, 'supportedReturnTypes'>) =>
  supportedReturnTypes.filter(({ availableReturnProductItemNum: num }) => num !== 0)

/**
 * Returns the lines of an order that can be returned or refunded. Their `productItemNum` is the number of pieces for
 * which this is still possible.
 * - `noShipped`: lines with unsent pieces, which have the return type `refundUnsent`.
 * - `shipped`: lines with sent pieces. A line that was sent only in part is in both lists.
 * - `isTooLate`: whether one of the order's deadlines for returns has passed. Nothing can be returned then, even if
 *   other deadlines are still to come.
 */
export async function loadReturnableLines(orderCode: string, soItemId?: OrderItem['soItemId']) {
  const { data: order } = await getDetailInfo({ orderCode, flag: 'fdpimcsr' }).then(requireData)
  const canReturnAs = (item: OrderItem, wanted: number) =>
    possibleReturnTypesOf(item).some(({ type }) => type === wanted)
  // Leaves out cancelled order lines, unless the shopper can still ask for a refund of their goods.
  const items = order.orders
    .flatMap(({ items }) => items)
    .filter((item) => item.itemStatus !== orderStatus.cancelled || canReturnAs(item, returnTypes.refundUnsent))
  // Puts the pieces of each order line together, since they can be in several parcels. Each parcel repeats the line,
  // perhaps with only the return types for its own pieces.
  const lines = [...groupBy(items, (item) => String(item.soItemId)).values()]
    .filter(([item]) => !soItemId || sameId(item.soItemId, soItemId))
    .map((parts) => ({
      ...parts[0],
      productItemNum: parts.reduce((sum, { productItemNum: num }) => sum + num, 0),
      supportedReturnTypes: parts.flatMap(possibleReturnTypesOf),
    }))
  const selectReturnable = (goods: typeof lines, isWanted: (type: number) => boolean) =>
    goods.flatMap((item) => {
      const returnType = item.supportedReturnTypes.find(({ type }) => isWanted(type))
      return returnType
        ? { ...item, productItemNum: returnType.availableReturnProductItemNum ?? item.productItemNum }
        : []
    })
  const isSent = (item: OrderItem) =>
    canReturnAs(item, returnTypes.refundSent) || !canReturnAs(item, returnTypes.refundUnsent)
  const noShipped = selectReturnable(lines, (type) => type === returnTypes.refundUnsent)
  const shipped = selectReturnable(lines.filter(isSent), (type) => type > returnTypes.refundUnsent)
  const ends = Object.values(order.latestReturnDates ?? {})
  return { noShipped, shipped, isTooLate: ends.some((end) => !!end && parseServerTime(toEndOfDay(end)) < serverNow()) }
}

const nothingLeftMessage = { title: '温馨提示', content: '暂无售后商品！', confirmText: '确定' }

/**
 * Closes the pages on which the shopper has chosen the goods, and a refund, a return or an exchange. Once nothing is
 * left to return, a step back to them would only lead to the message that says so.
 */
export function closeReturnChoice() {
  const choicePages: string[] = ['MyOrderProductChoose', 'MyOrderMethod'] satisfies PageName[]
  pageStack.closeBeneath(({ record }) => choicePages.includes(record.name))
}

/** Returns a function that shows why the shopper can't go on with a return, and then leaves it. */
export function useLeaveWithMessage() {
  const router = useRouter()
  const hasLeft = useHasLeft()
  return function leaveWithMessage(message: { title: string; content: string; confirmText?: string }) {
    if (hasLeft()) return
    closeReturnChoice()
    showModal({ ...message, confirm: () => router.back() })
  }
}

/** Shows a message and leaves the page if `count` returns 0. `undefined` means that the number isn't known yet. */
export function useLeaveIfNothingLeft(count: () => number | undefined) {
  const leaveWithMessage = useLeaveWithMessage()
  watch(count, (num) => num === 0 && leaveWithMessage(nothingLeftMessage))
}

/**
 * Returns a function that begins the return of an order or of one of its lines. The page for choosing the goods is
 * skipped if there is only one line. A partly sent line counts as two, since its sent and unsent goods are chosen
 * separately.
 */
export function useSellGoods() {
  const router = useRouter()
  const beginOpening = useMayStillOpen()
  return async function startReturn(orderCode: string, soItemId?: OrderItem['soItemId']) {
    const mayStillOpen = beginOpening()
    const { noShipped, shipped, isTooLate } = await loadReturnableLines(orderCode, soItemId)
    if (!mayStillOpen()) return
    const goods = [...noShipped, ...shipped]
    if (isTooLate) return showModal({ title: '', content: tooLateMessage })
    if (!goods.length) return showModal(nothingLeftMessage)
    if (goods.length > 1) return router.push({ name: 'MyOrderProductChoose', params: { orderCode, soItemId } })
    const params = {
      orderCode,
      soItemId: goods[0].soItemId,
      shipStatus: noShipped.length ? shipStatuses.unsent : shipStatuses.sent,
    }
    return router.push({ name: 'MyOrderMethod', params })
  }
}
