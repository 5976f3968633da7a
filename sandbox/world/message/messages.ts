import { day, hour, minute, now } from '../tools/clock'
import { table } from '../tools/table'

export interface Message {
  memberId: number
  title: string
  content: string
  sentAt: number
  isRead: boolean
}

/** The latest at the end; of the demo member, who has read all but the last two. */
const samples: [age: number, title: string, content: string][] = [
  [61 * day, '欢迎加入Lumeno', '新人礼券已放入您的卡包，首单满49元即可使用。'],
  [54 * day, '会员升级', '恭喜您升级为铂金会员，生日当月可享双倍积分。'],
  [47 * day, '订单已签收', '您的订单已由本人签收，欢迎分享使用感受，评价可得积分。'],
  [40 * day, '积分到账', '您发表的评价已通过审核，奖励20积分。'],
  [33 * day, '活动提醒', '周末生鲜日：水果第二件半价，每天10点开始。'],
  [27 * day, '退款成功', '退款已原路退回您的支付账户，请以实际到账时间为准。'],
  [21 * day, '会员权益', '铂金会员每月可领取两张运费券，本月的还没有领。'],
  [16 * day, '降价通知', '您收藏的商品降价了，现在下单更划算。'],
  [12 * day, '到货通知', '您关注的商品已到货，数量有限，先到先得。'],
  [9 * day, '订单已发货', '您购买的商品已从仓库发出，预计明天送达。'],
  [5 * day, '订单已签收', '您的订单已签收。如有问题，请在7天内联系客服。'],
  [3 * day + 20 * minute, '服务通知', '为了账户安全，建议您设置支付密码。'],
  [2 * day, '优惠券到账', '您有4张优惠券已放入卡包，下单时自动抵扣。'],
  [20 * hour, '订单已发货', '您购买的商品已发出，请留意查收。'],
]

export const messages = table<Message>(
  'messages',
  () =>
    samples.map(([age, title, content], place) => ({
      memberId: 10001,
      title,
      content,
      sentAt: now() - age,
      isRead: place < samples.length - 2,
    })),
  { isKept: true },
)
