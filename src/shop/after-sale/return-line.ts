import type { ReturnableGoods, ReturnGoods, ReturnItemForm, ReturnRecord } from '@/api/after-sale'
import { returnTypes } from '@/api/codes/return'
import type { Id } from '@/api/types'
import { toCents } from '@/utils/cents'
import { sameId } from '@/utils/same-id'

export type OpenGoods = ReturnableGoods &
  Required<Pick<ReturnableGoods, 'availableReturnProductItemNum' | 'availableReturnProductAmount' | 'onePrice'>>

/** Nothing may be said of what a gift is worth, or of what one piece is, or all. */
export function openGoods(row: ReturnableGoods): OpenGoods {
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

/** What the shopper says about one line of an order that goes back. */
export interface ReturnLine {
  goods: OpenGoods
  /** The record that is changed, and its own line. */
  record?: ReturnRecord
  recordLine?: ReturnGoods
  num: number
  amount: number
  goodsStatus: string
  goodsReturnType: string
  returnReason: string
  returnRemark: string
  /** Addresses. */
  picList: string[]
  videoList: string[]
}

/** The last pieces are worth all that is left: three for 25.00 are 8.33, 8.33 and 8.34. */
export function maxMoney({ goods, num }: Pick<ReturnLine, 'goods' | 'num'>) {
  const { availableReturnProductItemNum: all, availableReturnProductAmount: left, onePrice } = goods
  return num === all ? left : Math.min(toCents(num * onePrice) / 100, left)
}

/** What counts when an amount was typed: no more than the pieces are worth, and at least a cent of it. */
export function settleAmount(line: ReturnLine, typed: number) {
  const { availableReturnProductItemNum: all, availableReturnProductAmount: left } = line.goods
  const most = maxMoney(line)
  if (typed > Math.min((left / all) * line.num, most)) return most
  return Math.min(Math.max(toCents(typed || 0), 1) / 100, most)
}

/** Records count their pieces in one of two fields; 0 where money alone was asked for. */
export const returnedNum = ({ num, returnProductItemNum }: ReturnGoods) => num || returnProductItemNum || 0

/** What a record says of a line of its order. */
export const recordLine = (lineId: Id, record?: ReturnRecord) =>
  record?.returnProduct?.find(({ soItemId }) => sameId(soItemId, lineId))

/** A line of a changed record starts as it was sent. */
export function newLine(goods: OpenGoods, record?: ReturnRecord): ReturnLine {
  const known = recordLine(goods.id, record)
  const num = Math.min((known && returnedNum(known)) || Infinity, goods.availableReturnProductItemNum)
  const most = maxMoney({ goods, num })
  const said = { ...record, ...known }
  const text = (code?: string | number) => String(code ?? '')
  return {
    goods,
    record,
    recordLine: known,
    num,
    amount: Math.min(said.applyUnionReturnAmount ?? most, most),
    goodsStatus: text(said.goodsStatus),
    goodsReturnType: text(said.goodsReturnType),
    returnReason: text(said.returnReasonId),
    returnRemark: said.returnRemark ?? '',
    picList: said.picUrlList ?? [],
    videoList: said.returnVideoUrlList ?? [],
  }
}

/** A record may tell only what was asked for all of its lines: then each starts with its share of that. */
export function newLines(rows: OpenGoods[], record?: ReturnRecord): ReturnLine[] {
  const lines = rows.map((goods) => newLine(goods, record))
  const asked = record?.applyUnionReturnAmount
  const worth = lines.reduce((sum, line) => sum + maxMoney(line), 0)
  if (!asked || !worth || lines.some(({ recordLine }) => recordLine?.applyUnionReturnAmount)) return lines
  let reached = 0
  let given = 0
  return lines.map((line) => {
    reached += maxMoney(line)
    const share = toCents((asked * reached) / worth) - given
    given += share
    return { ...line, amount: Math.min(share / 100, maxMoney(line)) }
  })
}

/** A number, as most services have it, unless it would be another code then. */
const codeOf = (text: string): Id => (String(Number(text)) === text ? Number(text) : text || 0)

export function toItem(line: ReturnLine, type: number): ReturnItemForm {
  const { goods, record, recordLine, picList, videoList } = line
  const { availableReturnProductAmount: worth, availableReturnProductItemNum: all } = goods
  return {
    soItemId: goods.id,
    id: recordLine?.id ?? '',
    returnId: record?.id ?? '',
    returnProductItemNum: type === returnTypes.refundSent ? 0 : line.num,
    applyUnionReturnAmount: line.amount,
    goodsStatus: codeOf(line.goodsStatus),
    goodsReturnType: Number(line.goodsReturnType),
    returnReason: codeOf(line.returnReason),
    returnRemark: line.returnRemark,
    picList,
    videoList,
    unitPrice: worth / all,
    maxItemNum: record ? 0 : all,
  }
}
