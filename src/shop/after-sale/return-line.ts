import type { ReturnableGoods, ReturnGoods, ReturnItemForm, ReturnRecord } from '@/api/after-sale'

/** What the shopper says about one line of an order that goes back. */
export interface ReturnLine {
  goods: ReturnableGoods
  /** The record that is changed, and its own line. */
  record?: ReturnRecord
  recordLine?: ReturnGoods
  num: number
  amount: number
  goodsStatus: string
  goodsReturnType: string
  returnReason: string
  returnRemark: string
  /** Addresses of stored pictures and videos. */
  files: string[]
}

const toCents = (yuan: number) => Math.round(yuan * 100)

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

/** `isAlone`: the one amount of the changed record is that of this line. */
export function newLine(goods: ReturnableGoods, record?: ReturnRecord, isAlone = true): ReturnLine {
  const recordLine = record?.returnProduct.find(({ soItemId }) => String(soItemId) === String(goods.id))
  const num = Math.min(recordLine?.num ?? Infinity, goods.availableReturnProductItemNum)
  const text = (code?: string | number) => String(code ?? '')
  return {
    goods,
    record,
    recordLine,
    num,
    amount: (isAlone && record?.applyUnionReturnAmount) || maxMoney({ goods, num }),
    goodsStatus: text(record?.goodsStatus),
    goodsReturnType: text(record?.goodsReturnType),
    returnReason: text(record?.returnReasonId),
    returnRemark: record?.returnRemark ?? '',
    files: [...(record?.picUrlList ?? []), ...(record?.returnVideoUrlList ?? [])],
  }
}

const isVideo = (address: string) => /\.(mp4|mov|avi|ogv)$/i.test(address)

export function toItem(line: ReturnLine, type: number): ReturnItemForm {
  const { goods, record, recordLine, files } = line
  return {
    soItemId: goods.id,
    id: recordLine?.id ?? '',
    returnId: record?.id ?? '',
    returnProductItemNum: type === 2 ? 0 : line.num,
    applyUnionReturnAmount: line.amount,
    goodsStatus: Number(line.goodsStatus),
    goodsReturnType: Number(line.goodsReturnType),
    returnReason: Number(line.returnReason),
    returnRemark: line.returnRemark,
    picList: files.filter((file) => !isVideo(file)),
    videoList: files.filter(isVideo),
  }
}
