import { orderStatus } from '@/api/codes/order'
import type { OrderRecord } from '@/api/my-order'
import { formHasValue } from '@/utils/form-has-value'
import { joinUrl } from '@/utils/join-url'
import { parseServerTime } from '@/utils/server-time'
import { apiBaseUrl } from '@/utils/settings'

const { toPay, other, toShip, toReceive, received, done, cancelled } = orderStatus
/** Numbers that the customer-service chat uses for the states of an order. */
const chatStatuses: Record<number, number> = {
  [toPay]: 1,
  [toShip]: 2,
  [toReceive]: 3,
  [other]: 4,
  [done]: 5,
  [received]: 6,
  [cancelled]: 7,
}

/**
 * Returns the query that shows the customer service which order the shopper is asking about. `path` is the path of the
 * current page.
 */
export const chatQueryFor = (order: OrderRecord, path: string) =>
  formHasValue({
    order_status: chatStatuses[order.orderStatus],
    create_time: order.orderCreateTimeStr && parseServerTime(order.orderCreateTimeStr),
    order_code: order.orderCode,
    order_url: `${joinUrl(apiBaseUrl, '')}#${path}`,
    goods_count: order.itemsTotalCount,
    goods: order.orders[0]?.items.map(({ productCname: name, productPicPath: pictureUrl }) => ({ name, pictureUrl })),
    total_fee: order.remainPaymentAmount ? Math.round(order.remainPaymentAmount * 100) : undefined,
    storeId: order.storeId,
  })
