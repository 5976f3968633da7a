import { changeTypes } from '@/api/codes/account'
import type { MakerIncomeDayGroup, MakerIncomeDetail, MakerIncomeRecord, PointsFlowEntry } from '@/api/income'
import { incomeKinds } from '@/api/codes/earning'
import { returnTypes } from '@/api/codes/return'
import { serverTime } from '@/utils/server-time'
import { changeOf, incomeAccount, movementsOf, purchaseOf } from './movements'
import { needsLogin, defineAlternatives, pageOf, services, type MemberCall } from '../service'
import {
  balanceOf,
  transactionsOf,
  casesOf,
  incomeTypes,
  isGain,
  paidFor,
  returnCases,
  shareLeft,
  spread,
  timeText,
  titleOf,
  total,
  totalNum,
  toYuan,
  type Transaction,
  type Move,
  type OrderLine,
  type ReturnCase,
} from '../world'

const pointsEntry = (transaction: Transaction): PointsFlowEntry => ({
  processTypeStr: titleOf(transaction),
  type: isGain(transaction) ? changeTypes.gain : changeTypes.loss,
  changeAmount: transaction.amount,
  createTime: timeText(transaction.time),
})

/**
 * Type of income for each kind of movement. The second number, if there is one, is for movements caused by goods that
 * were sent back or refunded.
 */
const processes: Partial<Record<Move, [type: number, byReturn?: number]>> = {
  freeze: [incomeKinds.frozen],
  drop: [incomeKinds.frozenCancelled, incomeKinds.frozenReturned],
  release: [incomeKinds.released],
  earn: [incomeKinds.released],
  takeBack: [incomeKinds.cancelled, incomeKinds.returned],
  withdraw: [incomeKinds.withdrawing],
  payOut: [incomeKinds.withdrawn],
  refuse: [incomeKinds.withdrawalRefused],
}

function processOf({ move, returnCode }: Transaction) {
  const [type, byReturn = type] = processes[move] ?? [incomeKinds.corrected]
  return returnCode ? byReturn : type
}

/** Returns the order behind an income, with the income from each product. These amounts add up to the whole income. */
function detailOf(transaction: Transaction): MakerIncomeDetail {
  const purchase = purchaseOf(transaction)
  if (!purchase) return {}
  const { order, mobile, orderedAt } = purchase
  const { orderCode, returnCode, memberId, account, amount, time } = transaction
  function backIn(cases: ReturnCase[], { id }: OrderLine) {
    const parts = cases.flatMap(({ type, lines }) =>
      lines
        .filter(({ lineId }) => lineId === id)
        .map(({ asked, num }) => ({ asked, num: type === returnTypes.refundSent ? 0 : num })),
    )
    return { refunded: total(parts.map(({ asked }) => asked)), returned: totalNum(parts) }
  }
  const returned = returnCases.filter(({ code }) => code === returnCode)
  const earlier = casesOf(order).filter(
    ({ refund, steps, code }) => refund && steps.at(-1)!.time <= time && code !== returnCode,
  )
  const shares = order.earnings?.find((one) => one.memberId === memberId && one.account === account)?.shares ?? []
  const goods = order.lines
    .map((line, index) => {
      const [before, after] = [backIn(earlier, line), backIn([...earlier, ...returned], line)]
      const left = (back: typeof before) => shareLeft(shares[index] ?? 0, order, line, back)
      return returnCode
        ? { line, paid: after.refunded - before.refunded, share: left(before) - left(after) }
        : { line, paid: paidFor(order, line) - before.refunded, share: left(before) }
    })
    .filter(({ share }) => share)
  const amounts = spread(
    amount,
    goods.map(({ share }) => share),
  )
  return {
    orderCode,
    returnCode,
    mobile,
    orderTime: orderedAt,
    items: goods.map(({ line, paid }, index) => ({
      productPic: line.picture,
      productCname: line.name,
      itemAmount: toYuan(paid),
      makerAmount: toYuan(amounts[index]),
    })),
  }
}

const incomeRecord = (transaction: Transaction): MakerIncomeRecord => ({
  id: transaction.id,
  processType: processOf(transaction),
  processTypeStr: incomeTypes[processOf(transaction)],
  ...changeOf(transaction),
  changeDetail: JSON.stringify(detailOf(transaction)),
})

/**
 * Returns the movements of a maker's account in a period, withdrawals included. There is an account for the maker's own
 * income and one for income from sharing. A request for a single movement names its id and no account, so both are
 * searched.
 */
function incomes({ body, member }: MemberCall) {
  if (body.id) return transactionsOf(member.id, 'maker', 'share').filter(({ id }) => id === Number(body.id))
  const rows = movementsOf(member.id, incomeAccount(body), body.startTime, body.endTime)
  return rows.filter((row) => !body.processType || processOf(row) === Number(body.processType))
}

export const alternatives = defineAlternatives({
  'POST /agent-web/makerOrder/listCom'({ data }) {
    for (const record of data.flatMap(({ childList }: MakerIncomeDayGroup) => childList)) {
      if (record.changeType !== changeTypes.gain) record.changeAmount *= -1
      const detail = JSON.parse(record.changeDetail)
      if (detail.orderTime) record.changeDetail = JSON.stringify({ ...detail, orderTime: serverTime(detail.orderTime) })
    }
  },
  // The balance may be missing on all pages but the first, and in a list of losses. All rows may have the same `id`,
  // which is the account's.
  'GET /membra-web/frontapi/myintegraldetail/flow/list': ({ data }, { query }) => {
    if (Number(query.page) > 1 || Number(query.type) === changeTypes.loss) delete data.balanceAmount
    for (const line of data.flowDetailList.list) line.id = 1
  },
})

export default services({
  'GET /membra-web/frontapi/myintegraldetail/flow/list': needsLogin(({ query, member }) => {
    const rows = transactionsOf(member.id, 'points').map(pointsEntry)
    const wanted = rows.filter(({ type }) => !query.type || type === Number(query.type))
    return { balanceAmount: balanceOf(member.id, 'points'), flowDetailList: { list: pageOf(wanted, query).rows } }
  }),

  'POST /agent-web/makerOrder/listCom': needsLogin((call) => {
    const { rows } = pageOf(incomes(call), call.body)
    const dayOf = ({ time }: Transaction) => timeText(time).slice(0, 10)
    return [...new Set(rows.map(dayOf))].map((date): MakerIncomeDayGroup => ({
      date,
      childList: rows.filter((row) => dayOf(row) === date).map(incomeRecord),
    }))
  }),
})
