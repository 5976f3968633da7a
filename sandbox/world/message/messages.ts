import { day, hour, minute, now } from '../tools/clock'
import { table } from '../tools/table'

export interface Message {
  memberId: number
  title: string
  content: string
  sentAt: number
}

/**
 * Messages that the demo member has at the start. Messages about orders aren't stored: `orderMessagesOf` derives them
 * from the orders.
 */
const demoMessages: [age: number, title: string, content: string][] = [
  [61 * day, '欢迎加入Lumeno', '新人礼券已放入您的卡包，首单满49元即可使用。'],
  [54 * day, '会员升级', '恭喜您升级为铂金会员，生日当月可享双倍积分。'],
  [40 * day, '积分到账', '您发表的评价已通过审核，奖励20积分。'],
  [33 * day, '活动提醒', '周末生鲜日：水果第二件半价，每天10点开始。'],
  [21 * day, '会员权益', '铂金会员每月可领取两张运费券，本月的还没有领。'],
  [16 * day, '降价通知', '您收藏的商品降价了，现在下单更划算。'],
  [12 * day, '到货通知', '您关注的商品已到货，数量有限，先到先得。'],
  [3 * day + 20 * minute, '服务通知', '为了账户安全，建议您设置支付密码。'],
  [2 * day, '优惠券到账', '您有4张优惠券已放入卡包，下单时自动抵扣。'],
]

export const messages = table<Message>('messages', () =>
  demoMessages.map(([age, title, content]) => ({ memberId: 10001, title, content, sentAt: now() - age })),
)

/** Time up to which each member has read the messages. */
export const messageReadTimes = table<{ memberId: number; readAt: number }>('newsReaders', () => [
  { memberId: 10001, readAt: now() - 2 * day - hour },
])
