/*
 * Answers two lists for a logged-in member: the changes of the points account, and the income of a
 * maker grouped by day. Both filter the transactions before they take a page, so a page holds
 * matching rows only. Each income row carries a JSON text that divides its amount among the
 * products of the order, worked out from the refunds known at that time. The alternatives change
 * such responses in place into other shapes.
 */
import { transactionDirections } from '@/api/codes/account'
import type { MakerIncomeDayGroup, MakerIncomeDetail, MakerIncomeRecord, PointsFlowEntry } from '@/api/income'
import { incomeKinds } from '@/api/codes/earning'
import { returnTypes } from '@/api/codes/return'
import { parseServerTime } from '@/utils/server-time'
import {
  transactionFields,
  requestedIncomeAccount,
  transactionsInPeriod,
  orderAndBuyerOf,
} from './account-transactions'
import { needsLogin, defineAlternatives, paginate, defineServices, type MemberCall } from '../service'
import {
  balanceOf,
  transactionsOf,
  returnCasesOf,
  incomeTypeTexts,
  isIncome,
  amountPaidForLine,
  returnCases,
  earningAfterRefunds,
  divideByWeights,
  timeText,
  transactionTitleOf,
  total,
  totalPieces,
  toYuan,
  type Transaction,
  type TransactionKind,
  type OrderLine,
  type ReturnCase,
} from '../world'

const pointsFlowEntry = (transaction: Transaction): PointsFlowEntry => ({
  processTypeStr: transactionTitleOf(transaction),
  type: isIncome(transaction) ? transactionDirections.gain : transactionDirections.loss,
  changeAmount: transaction.amount,
  createTime: timeText(transaction.time),
})

/**
 * Type of income for each kind of transaction. The second number, if there is one, is for transactions caused by goods
 * that were sent back or refunded.
 */
const incomeTypesByTransactionKind: Partial<Record<TransactionKind, [type: number, byReturn?: number]>> = {
  freeze: [incomeKinds.frozen],
  drop: [incomeKinds.frozenCancelled, incomeKinds.frozenReturned],
  release: [incomeKinds.released],
  earn: [incomeKinds.released],
  takeBack: [incomeKinds.cancelled, incomeKinds.returned],
  withdraw: [incomeKinds.withdrawing],
  payOut: [incomeKinds.withdrawn],
  refuse: [incomeKinds.withdrawalRefused],
}

/**
 * The default for the second number makes kinds without one ignore returns. A freeze is therefore
 * frozen in both cases, while a drop is frozenReturned with a return code and frozenCancelled
 * without one. Kinds missing from the table count as corrected.
 */
function incomeTypeOf({ move, returnCode }: Transaction) {
  const [type, byReturn = type] = incomeTypesByTransactionKind[move] ?? [incomeKinds.corrected]
  return returnCode ? byReturn : type
}

/** Returns the order behind an income, with the income from each product. These amounts add up to the whole income. */
function incomeDetailOf(transaction: Transaction): MakerIncomeDetail {
  const orderAndBuyer = orderAndBuyerOf(transaction)
  if (!orderAndBuyer) return {}
  const { order, mobile, orderedAt } = orderAndBuyer
  const { orderCode, returnCode, memberId, account, amount, time } = transaction
  // Adds up the money and the pieces that the given cases take back from one order line. Cases of
  // type refundSent count with their money but with zero pieces.
  function refundedAndReturnedIn(cases: ReturnCase[], { id }: OrderLine) {
    const parts = cases.flatMap(({ type, lines }) =>
      lines
        .filter(({ lineId }) => lineId === id)
        .map(({ asked, num }) => ({ asked, num: type === returnTypes.refundSent ? 0 : num })),
    )
    return { refunded: total(parts.map(({ asked }) => asked)), returned: totalPieces(parts) }
  }
  const returned = returnCases.filter(({ code }) => code === returnCode)
  // Refunds finished after this transaction are left out, so they don't change the details of an
  // older row. The transaction's own case is left out too, because its effect is measured
  // separately below. A case with a refund must have at least one step, as the last one is read
  // without a check.
  const earlier = returnCasesOf(order).filter(
    ({ refund, steps, code }) => refund && steps.at(-1)!.time <= time && code !== returnCode,
  )
  const shares = order.earnings?.find((one) => one.memberId === memberId && one.account === account)?.shares ?? []
  const goods = order.lines
    .map((line, index) => {
      const [before, after] = [
        refundedAndReturnedIn(earlier, line),
        refundedAndReturnedIn([...earlier, ...returned], line),
      ]
      // For a return, a line weighs as much as its earning shrinks through this case: if 300 is
      // left before it and 100 after it, the weight is 200. For other transactions the weight is
      // all that is left after the earlier refunds.
      const shareLeftAfter = (back: typeof before) => earningAfterRefunds(shares[index] ?? 0, order, line, back)
      return returnCode
        ? { line, paid: after.refunded - before.refunded, share: shareLeftAfter(before) - shareLeftAfter(after) }
        : { line, paid: amountPaidForLine(order, line) - before.refunded, share: shareLeftAfter(before) }
    })
    .filter(({ share }) => share)
  // Divides the real amount of the transaction by these weights, so the products add up to it even
  // if the recomputed shares don't. The result follows the index of goods after the filter,
  // whereas shares follows the index of order.lines.
  const amounts = divideByWeights(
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
  processType: incomeTypeOf(transaction),
  processTypeStr: incomeTypeTexts[incomeTypeOf(transaction)],
  ...transactionFields(transaction),
  changeDetail: JSON.stringify(incomeDetailOf(transaction)),
})

/**
 * Returns the transactions on a maker's account in a period, withdrawals included. Makers have one account for their
 * own income and one for income from sharing. A request for a single transaction names no account, so both are
 * searched.
 */
function requestedIncomeTransactions({ body, member }: MemberCall) {
  // An id takes precedence, and the period and processType are then ignored. The id of another
  // member's transaction gives an empty list, because only the member's own accounts are searched.
  if (body.id) return transactionsOf(member.id, 'maker', 'share').filter(({ id }) => id === Number(body.id))
  const rows = transactionsInPeriod(member.id, requestedIncomeAccount(body), body.startTime, body.endTime)
  return rows.filter((row) => !body.processType || incomeTypeOf(row) === Number(body.processType))
}

export const alternatives = defineAlternatives({
  'POST /agent-web/makerOrder/listCom'({ data }) {
    for (const record of data.flatMap(({ childList }: MakerIncomeDayGroup) => childList)) {
      if (record.changeType !== transactionDirections.gain) record.changeAmount *= -1
      const detail = JSON.parse(record.changeDetail)
      if (detail.orderTime)
        record.changeDetail = JSON.stringify({ ...detail, orderTime: parseServerTime(detail.orderTime) })
    }
  },
  // A real service may send the balance with the first page only, and leave it out if the request asks for losses. It
  // may also put the account's id into the field `id` of all rows.
  'GET /membra-web/frontapi/myintegraldetail/flow/list': ({ data }, { query }) => {
    // A missing page becomes NaN, which isn't greater than 1, so it counts as the first page and
    // keeps the balance.
    if (Number(query.page) > 1 || Number(query.type) === transactionDirections.loss) delete data.balanceAmount
    for (const line of data.flowDetailList.list) line.id = 1
  },
})

export default defineServices({
  'GET /membra-web/frontapi/myintegraldetail/flow/list': needsLogin(({ query, member }) => {
    const rows = transactionsOf(member.id, 'points').map(pointsFlowEntry)
    const wanted = rows.filter(({ type }) => !query.type || type === Number(query.type))
    return { balanceAmount: balanceOf(member.id, 'points'), flowDetailList: { list: paginate(wanted, query).rows } }
  }),

  'POST /agent-web/makerOrder/listCom': needsLogin((call) => {
    // The page is cut before the rows are grouped, so a day with many transactions can be split
    // and appear again as a group on the next page.
    const { rows } = paginate(requestedIncomeTransactions(call), call.body)
    const dateTextOf = ({ time }: Transaction) => timeText(time).slice(0, 10)
    return [...new Set(rows.map(dateTextOf))].map((date): MakerIncomeDayGroup => ({
      date,
      childList: rows.filter((row) => dateTextOf(row) === date).map(incomeRecord),
    }))
  }),
})
