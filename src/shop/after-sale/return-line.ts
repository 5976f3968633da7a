import type { ReturnableGoods, ReturnGoods, ReturnItemForm, ReturnRecord } from '@/api/after-sale'
import { returnTypes } from '@/api/codes/return'
import type { Id } from '@/api/types'
import { toCents } from '@/utils/amounts'
import { sameId } from '@/utils/same-id'

export type ReturnFormGoods = ReturnableGoods &
  Required<Pick<ReturnableGoods, 'availableReturnProductItemNum' | 'availableReturnProductAmount' | 'onePrice'>>

/**
 * Fills in numbers that the service may leave out: the pieces that can be returned, their total value and the price of
 * one piece. A missing number of pieces counts as 1.
 */
export function toReturnFormGoods(row: ReturnableGoods): ReturnFormGoods {
  const { availableReturnProductItemNum, onePrice = 0 } = row
  const num = availableReturnProductItemNum || 1
  const amount = row.availableReturnProductAmount ?? toCents(onePrice * num) / 100
  return {
    ...row,
    availableReturnProductItemNum: num,
    availableReturnProductAmount: amount,
    onePrice: onePrice || amount / num,
  }
}

/** One line of the order in the return form, with the data that the shopper enters for it. */
export interface ReturnLine {
  goods: ReturnFormGoods
  /** Earlier application for a return or refund, if the form changes one. */
  record?: ReturnRecord
  /** Line of the earlier application that belongs to these goods. */
  recordLine?: ReturnGoods
  num: number
  amount: number
  goodsStatus: string
  goodsReturnType: string
  returnReason: string
  returnRemark: string
  /** URLs of the pictures that the shopper has added to the form. */
  picList: string[]
  /** URLs of the videos that the shopper has added to the form. */
  videoList: string[]
}

/**
 * Returns the highest possible refund for the chosen number of pieces, in yuan. The last pieces get all that is left:
 * three pieces for 25.00 yuan are worth 8.33, 8.33 and 8.34.
 */
export function maxMoney({ goods, num }: Pick<ReturnLine, 'goods' | 'num'>) {
  const { availableReturnProductItemNum: all, availableReturnProductAmount: left, onePrice } = goods
  return num === all ? left : Math.min(toCents(num * onePrice) / 100, left)
}

/**
 * Returns the refund for an amount that the shopper has typed: at least 0.01 yuan, and at most `maxMoney`. An amount
 * above the average value of the chosen pieces becomes `maxMoney`, even if this is more than the shopper has typed.
 */
export function limitRefund(line: ReturnLine, typed: number) {
  const { availableReturnProductItemNum: all, availableReturnProductAmount: left } = line.goods
  const maxRefund = maxMoney(line)
  if (typed > Math.min((left / all) * line.num, maxRefund)) return maxRefund
  return Math.min(Math.max(toCents(typed || 0), 1) / 100, maxRefund)
}

/** Returns the number of returned pieces, which is in one of two fields. 0 means a refund without a return. */
export const returnedCountOf = ({ num, returnProductItemNum }: ReturnGoods) => num || returnProductItemNum || 0

export const findReturnRecordLine = (lineId: Id, record?: ReturnRecord) =>
  record?.returnProduct?.find(({ soItemId }) => sameId(soItemId, lineId))

/**
 * Returns the form's initial data for one line of the order. If the form changes an earlier application, `record` is
 * this application.
 */
export function newReturnLine(goods: ReturnFormGoods, record?: ReturnRecord): ReturnLine {
  const earlierLine = findReturnRecordLine(goods.id, record)
  const num = Math.min((earlierLine && returnedCountOf(earlierLine)) || Infinity, goods.availableReturnProductItemNum)
  const maxRefund = maxMoney({ goods, num })
  const earlierData = { ...record, ...earlierLine }
  const toText = (code?: string | number) => String(code ?? '')
  return {
    goods,
    record,
    recordLine: earlierLine,
    num,
    amount: Math.min(earlierData.applyUnionReturnAmount ?? maxRefund, maxRefund),
    goodsStatus: toText(earlierData.goodsStatus),
    goodsReturnType: toText(earlierData.goodsReturnType),
    returnReason: toText(earlierData.returnReasonId),
    returnRemark: earlierData.returnRemark ?? '',
    picList: earlierData.picUrlList ?? [],
    videoList: earlierData.returnVideoUrlList ?? [],
  }
}

/**
 * Returns the form's initial data for several lines of an order. If an earlier application contains only the total
 * amount, it is divided among the lines in proportion to their value.
 */
export function newReturnLines(rows: ReturnFormGoods[], record?: ReturnRecord): ReturnLine[] {
  const lines = rows.map((goods) => newReturnLine(goods, record))
  const requestedAmount = record?.applyUnionReturnAmount
  const worth = lines.reduce((sum, line) => sum + maxMoney(line), 0)
  if (!requestedAmount || !worth || lines.some(({ recordLine }) => recordLine?.applyUnionReturnAmount)) return lines
  let reached = 0
  let distributed = 0
  return lines.map((line) => {
    reached += maxMoney(line)
    const share = toCents((requestedAmount * reached) / worth) - distributed
    distributed += share
    return { ...line, amount: Math.min(share / 100, maxMoney(line)) }
  })
}

/**
 * Returns a code as a number, since most services expect one. A code that would change as a number, such as "01", stays
 * a string. A missing code becomes 0.
 */
const toNumberIfSame = (text: string): Id => (String(Number(text)) === text ? Number(text) : text || 0)

export function toReturnItem(line: ReturnLine, type: number): ReturnItemForm {
  const { goods, record, recordLine, picList, videoList } = line
  const { availableReturnProductAmount: worth, availableReturnProductItemNum: all } = goods
  return {
    soItemId: goods.id,
    id: recordLine?.id ?? '',
    returnId: record?.id ?? '',
    returnProductItemNum: type === returnTypes.refundSent ? 0 : line.num,
    applyUnionReturnAmount: line.amount,
    goodsStatus: toNumberIfSame(line.goodsStatus),
    goodsReturnType: Number(line.goodsReturnType),
    returnReason: toNumberIfSame(line.returnReason),
    returnRemark: line.returnRemark,
    picList,
    videoList,
    unitPrice: worth / all,
    maxItemNum: record ? 0 : all,
  }
}
