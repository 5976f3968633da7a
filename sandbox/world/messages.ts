/*
 * Holds messages to members in a table that starts with two unread ones for member 10001, sent two
 * days and 20 hours before the rows are made.
 */
import { day, hour, now } from './clock'
import { table } from './table'

export interface Message {
  memberId: number
  title: string
  content: string
  sentAt: number
  isRead: boolean
}

export const messages = table<Message>(
  'messages',
  () => [
    {
      memberId: 10001,
      title: '优惠券到账',
      content: '您有4张优惠券已放入卡包，下单时自动抵扣',
      sentAt: now() - 2 * day,
      isRead: false,
    },
    {
      memberId: 10001,
      title: '订单已发货',
      content: '您购买的商品已发出，请留意查收',
      sentAt: now() - 20 * hour,
      isRead: false,
    },
  ],
  { isKept: true },
)
