import type { WalletBalance, WalletRecord, WalletSummary } from '@/api/wallet'
import { changeOf, isWithin, movementsOf } from '../movements'
import { needsLogin, paged, services } from '../service'
import {
  accountOf,
  applicationsOf,
  balanceOf,
  bankCardsOf,
  timeText,
  type Application,
  type Booking,
  type Move,
  giftCardsOf,
  isPickable,
  isSpendable,
  pickingCards,
  usableCoupons,
} from '../world'

/** Its type, and the process that gives the sign: 5001, 5004 and 5006 add money. */
const flows: Partial<Record<Move, [type: number, processType: number]>> = {
  earn: [1, 5001],
  takeBack: [2, 5007],
  withdraw: [2, 5007],
  refuse: [2, 5006],
  spend: [3, 5003],
  restore: [3, 5004],
}

function flowRecord(booking: Booking): WalletRecord[] {
  const [type, processType] = flows[booking.move] ?? []
  // Nothing new for the wallet: the money had left it when it was asked for.
  if (!type || !processType) return []
  const { changeAmount, createTime } = changeOf(booking)
  return [{ id: booking.id, type, processType, changeAmount, createTime }]
}

const decisions = { open: '待审核', approved: '审核通过', refused: '审核不通过' }

function applicationRecord({ id, kind, amount, status, createdAt }: Application): WalletRecord {
  const type = kind === 'recharge' ? 5001 : 5007
  const processTypeStr = decisions[status]
  return { id, type, processType: type, processTypeStr, changeAmount: amount / 100, createTime: timeText(createdAt) }
}

const ofType = (rows: WalletRecord[], wanted: unknown) => rows.filter(({ type }) => !wanted || type === Number(wanted))

export default services({
  'GET /membra-web/frontapi/mywallet/detail/get': needsLogin(({ member }): WalletSummary => ({
    integration: balanceOf(member.id, 'points'),
    discountCouponNum: usableCoupons(member.id).length,
    wallet: balanceOf(member.id, 'wallet') / 100,
    commission: balanceOf(member.id, 'commission') / 100,
    bankCardNum: bankCardsOf(member.id).length,
    interestsNum: 0,
    giftCardNum: giftCardsOf(member.id).filter(isSpendable).length,
    pickingCardNum: pickingCards.filter((card) => card.memberId === member.id && isPickable(card)).length,
  })),

  'GET /membra-web/frontapi/myindividual/account/get': needsLogin(({ member }): WalletBalance => {
    const { free, onWay, earned } = accountOf(member.id, 'wallet')
    return { balanceAmount: free / 100, cumulateAmount: earned / 100, freezenAmount: onWay / 100 }
  }),
  'GET /membra-web/frontapi/myindividual/flow/list': needsLogin(({ member, query }) => {
    const rows = movementsOf(member.id, 'wallet', query.createTimeStart, query.createTimeEnd).flatMap(flowRecord)
    return paged(ofType(rows, query.type), query)
  }),
  'GET /membra-web/frontapi/myindividual/apply/list': needsLogin(({ member, query }) => {
    const rows = applicationsOf(member.id, 'wallet')
      .filter(({ createdAt }) => isWithin(createdAt, query.createTimeStart, query.createTimeEnd))
      .map(applicationRecord)
    return paged(ofType(rows, query.type), query)
  }),
})
