import type { CommissionAccount, CommissionOrder, CommissionOrderDetail, ProductCommission } from '@/api/distribution'
import { changeOf, movementsOf, purchaseOf } from '../movements'
import { needsLogin, paged, services, type MemberCall } from '../service'
import {
  accountOf,
  bookingsOf,
  commissionOf,
  day,
  goodsOf,
  potsOf,
  startOfDay,
  toCents,
  type Booking,
  type Move,
} from '../world'

const account = 'commission'

const processes: Record<Move, [type: number, text: string]> = {
  withdraw: [20, '申请佣金提现'],
  payOut: [21, '佣金提现成功'],
  refuse: [22, '拒绝佣金提现'],
  restore: [23, '订单回滚佣金'],
  drop: [23, '订单回滚佣金'],
  takeBack: [23, '订单回滚佣金'],
  spend: [24, '下单佣金抵扣'],
  freeze: [32, '发放一级销售佣金（冻结）'],
  release: [34, '发放一级销售佣金（解冻）'],
  earn: [34, '发放一级销售佣金'],
}
const byHand: Partial<Record<Move, [type: number, text: string]>> = {
  earn: [500, '人工作业加佣金'],
  takeBack: [599, '人工作业减佣金'],
}

const processOf = ({ move, orderCode }: Booking) => (!orderCode && byHand[move]) || processes[move]

/** The order that a movement's commission came from, with what has become of it. */
function detailOf(booking: Booking): CommissionOrderDetail | undefined {
  const purchase = purchaseOf(booking)
  if (!purchase || booking.move === 'spend' || booking.move === 'restore') return undefined
  const { order, mobile, orderedAt } = purchase
  const rows = bookingsOf(booking.memberId, account).filter(
    ({ orderCode, reason }) => orderCode === order.code && reason === booking.reason,
  )
  const { frozen, free } = potsOf(rows)
  const taken = rows.filter(({ move }) => move === 'drop' || move === 'takeBack')
  const back = taken.reduce((sum, { amount }) => sum + amount, 0)
  const parts = [free, frozen, back].map((amount, type) => ({ amount: amount / 100, type }))
  return {
    type: 3,
    typeName: booking.reason,
    appendAmount1: 0,
    appendAmount2: (free + frozen + back) / 100,
    orderCode: order.code,
    orderTime: orderedAt,
    userMobile: mobile,
    commissionOrderFlowList: parts.filter(({ amount }) => amount),
  }
}

function commissionOrder(booking: Booking): CommissionOrder {
  const [processType, processTypeStr] = processOf(booking)
  return { processType, processTypeStr, ...changeOf(booking), commissionOrderByOrderCodeDTO: detailOf(booking) }
}

const commissionOrders = needsLogin(({ member, query, body }: MemberCall) => {
  const asked = { ...query, ...body }
  const rows = movementsOf(member.id, account, asked.startCreateTime, asked.endCreateTime)
    .filter((row) => !asked.processType || processOf(row)[0] === Number(asked.processType))
    .map(commissionOrder)
  return paged(rows, asked)
})

function earnedYesterday(memberId: number) {
  const [from, until] = [startOfDay() - day, startOfDay()]
  return -potsOf(bookingsOf(memberId, account).filter(({ time }) => time >= from && time < until)).outside
}

export default services({
  'POST /membra-web/userAccount/getCommissionAccount': needsLogin(({ member }): CommissionAccount => {
    const { free, frozen, earned } = accountOf(member.id, account)
    return {
      isCommission: !!member.makerNum,
      balanceAmount: free / 100,
      cumulateAmount: earned / 100,
      // Shown as the commission of yesterday.
      cashedOutAmount: earnedYesterday(member.id) / 100,
      freezenAmount: frozen / 100,
      headPicUrl: member.headPicUrl,
      nickname: member.nickname,
    }
  }),
  'GET /membra-web/frontapi/communitygrouponcommission/commissionOrder/list': commissionOrders,
  'POST /agent-web/commissionOrder/list': commissionOrders,

  // In percent of the price.
  'POST /agent-web/api/distributionProductApi/estimateProductCommission': ({
    body,
  }): ProductCommission & { flag: boolean } => {
    const product = goodsOf(body.mpId)?.product
    return { flag: !!product, primarySaleCom: product ? toCents(commissionOf(product) * 100) : 0 }
  },
})
