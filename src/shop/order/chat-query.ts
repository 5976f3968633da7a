import type { OrderRecord } from '@/api/my-order'
import { formHasValue } from '@/utils/form-has-value'
import { joinUrl } from '@/utils/join-url'
import { serverTime } from '@/utils/server-time'
import { apiBaseUrl } from '@/utils/settings'

/** The chat has its own numbers for the states of an order. */
const chatStatus: Record<number, number> = { 1010: 1, 1050: 2, 1060: 3, 1030: 4, 1999: 5, 1070: 6, 9000: 7 }

/** Tells the customer service which order the shopper asks about. `path` is where the shopper is. */
export const chatQuery = (order: OrderRecord, path: string) =>
  formHasValue({
    order_status: chatStatus[order.orderStatus],
    create_time: order.orderCreateTimeStr && serverTime(order.orderCreateTimeStr),
    order_code: order.orderCode,
    order_url: `${joinUrl(apiBaseUrl, '')}#${path}`,
    goods_count: order.itemsTotalCount,
    goods: order.orders[0]?.items.map(({ productCname: name, productPicPath: pictureUrl }) => ({ name, pictureUrl })),
    total_fee: order.remainPaymentAmount ? Math.round(order.remainPaymentAmount * 100) : undefined,
    storeId: order.storeId,
  })
