import type { ReturnableGoods, ReturnItemForm, ReturnRecord, ReturnSchedule } from '@/api/after-sale'
import { productSaleTypes } from '@/api/codes/order'
import { goodsReturnTypes, returnTypes, roadSteps, soReturnStatuses } from '@/api/codes/return'
import { sameId } from '@/utils/same-id'
import { serverTime } from '@/utils/server-time'
import { listOf, needsLogin, defineAlternatives, paged, refuse, services, type MemberCall } from '../service'
import { isUpload } from '../uploads'
import {
  addressOf,
  toCents,
  changeReturn,
  isReturnOpen,
  returnLinesOrRefusal,
  now,
  openReturn,
  orderOf,
  returnableOf,
  returnableUntil,
  returnCases,
  returnStatus,
  returnTypesOf,
  returnTypeText,
  revokeReturn,
  sendableUntil,
  sendBack,
  settingLists,
  storeOf,
  timeText,
  waitsForParcel,
  worthOfCase,
  toYuan,
  type Order,
  type ReturnCase,
  type ReturnedLine,
  type ReturnReason,
  type ReturnType,
} from '../world'
import { hasGoodsNamed, ownOrder } from './own-order'

const { applied, accepted, refused, sending, exchanged, turnedBack, refunded, revoked } = returnStatus
const { pickedUp, sentByMember } = goodsReturnTypes

/**
 * Returns a return or refund case of the member. Another member's case is refused like a missing one, so that nobody
 * learns which ids exist.
 */
function ownCase({ member }: MemberCall, id: unknown): ReturnCase {
  const one = returnCases.find((one) => sameId(one.id, id))
  if (one?.memberId !== member.id || one.isHidden) throw refuse('售后单不存在')
  return one
}

/**
 * Texts for each status of a case: its name, an explanation and a short note. An empty text is replaced by one from the
 * case's last step.
 */
const stateTexts: Record<number, [state: string, remark: string, note: string]> = {
  [applied]: ['待审核', '', '商家审核中'],
  [accepted]: ['退款中', '商家已同意，退款将原路退回', '退款办理中'],
  [refused]: ['审核未通过', '商家未同意本次申请，如有疑问请联系客服', '申请未通过'],
  [sending]: ['退货中', '商品已寄回，等待商家收货', '商家收货中'],
  [exchanged]: ['换货完成', '新商品已寄出，请注意查收', '换货已完成'],
  [turnedBack]: ['验货未通过', '退回的商品不符合要求，已为您寄回', '退货未通过'],
  [refunded]: ['退款成功', '', '退款已完成'],
  [revoked]: ['', '', ''],
}
function stateOfCase(one: ReturnCase) {
  if (waitsForParcel(one)) {
    const day = timeText(sendableUntil(one)).slice(0, 16)
    return ['待寄回', `请在${day}前寄回商品并填写物流信息`, '等待您寄回商品']
  }
  const [state, remark, note] = stateTexts[one.status]
  // The last step has the details, such as a changed application or a refund to another account.
  const { title, text } = one.steps.at(-1)!
  return [state || title, remark || text, note || `申请${title}`]
}

function roadsOf(one: ReturnCase): ReturnRecord['roads'] {
  const { status, type } = one
  const [state, , note] = stateOfCase(one)
  const road = (names: string[], reached: number) =>
    names.map((name, index) => ({
      index: index === names.length - 1 ? roadSteps.ended : index + 1,
      name,
      notes: index === reached - 1 ? note : name,
      light: index < reached,
    }))
  if (status === refused || status === revoked) return road(['提交申请', state], 2)
  const isFirst = status === applied
  if (type < returnTypes.giveBack)
    return road(['提交申请', '商家处理', '退款成功'], isFirst ? 1 : status === refunded ? 3 : 2)
  const end = type === returnTypes.exchange ? '换货完成' : status === turnedBack ? '验货未通过' : '退款成功'
  return road(['提交申请', '商家审核', '寄回商品', end], isFirst ? 1 : isReturnOpen(one) ? (one.isSent ? 3 : 2) : 4)
}

const reasonOf = ({ goodsStatus, reasonId, remark, pictures, videos }: Partial<ReturnReason>) => ({
  goodsStatus,
  returnReasonId: reasonId,
  returnRemark: remark,
  picUrlList: pictures,
  returnVideoUrlList: videos,
})

const storeOfLine = (order: Order, { lineId }: ReturnedLine) =>
  order.lines.find(({ id }) => id === lineId)!.storeId ?? order.storeId

function recordOf(one: ReturnCase): ReturnRecord {
  const order = orderOf(one.orderCode)!
  const store = storeOf(storeOfLine(order, one.lines[0]))!
  const { refund, type, way, compensation = 0 } = one
  const reasons = new Set(
    one.lines.map(({ reasonId = one.reasonId }) => settingLists[`RETURN_REASON_${type}`][reasonId]),
  )
  const [state, remark] = stateOfCase(one)
  const worth = type === returnTypes.exchange ? undefined : worthOfCase(one)
  const isAgreed = !!refund || isReturnOpen(one)
  const asset = (amount?: number) => (amount ? toYuan(amount) : null)
  const comesBack = type >= returnTypes.giveBack && ![applied, refused, revoked].some((status) => status === one.status)
  return {
    id: one.id,
    returnCode: one.code,
    orderCode: order.code,
    orderCreateTime: timeText(order.createdAt),
    createTime: timeText(one.createdAt),
    type,
    typeStr: returnTypeText[type],
    returnStatus: one.status,
    returnStatusStr: state,
    returnStatusRemark: remark,
    returnStatusNote: remark,
    roads: roadsOf(one),
    returnProduct: one.lines.map((returned) => {
      const { id, lineId, num, asked } = returned
      const line = order.lines.find((line) => line.id === lineId)!
      return {
        ...reasonOf(returned),
        applyUnionReturnAmount: type === returnTypes.exchange ? undefined : toYuan(asked),
        id,
        soItemId: lineId,
        storeMpId: line.skuId,
        num,
        returnProductItemNum: num,
        name: line.name,
        productCname: line.name,
        attributes: line.options ? [{ value: line.options }] : [],
        picUrl: line.picture,
        productPicPath: line.picture,
        productPriceSale: line.price,
        productPricePoint: order.pointsPrice && order.pointsPrice / line.num,
      }
    }),
    applyUnionReturnAmount: worth && toYuan(worth.goods),
    // Until the refund is paid, this is the expected amount. Missing for exchanges, and if the case has ended without a
    // refund.
    actualUnionReturnAmount: worth && isAgreed ? toYuan(worth.goods) : undefined,
    actualReturnAmount: refund && toYuan(refund.cash + compensation),
    actualReturnAccountAsset: refund && toYuan(refund.goods - refund.cash),
    actualReturnCommission: asset(refund?.commission),
    actualReturnGiftCard: asset(refund?.giftCards),
    actualReturnPointMoney: asset(refund?.points),
    freight: worth && isAgreed ? toYuan(worth.freight) : undefined,
    compensatoryAmount: compensation ? toYuan(compensation) : undefined,
    ...reasonOf(one),
    goodsReturnType: way,
    returnReasonIdStr: [...reasons].join('、'),
    isPickUp: Number(comesBack),
    sendBackStatus: Number(!!one.isSent),
    consigneeName: `${store.name}售后部`,
    consigneeMobile: '021-60001234',
    consigneeAddress: addressOf(store),
    goodReceiverName: order.receiver.name,
    goodReceiverMobile: order.receiver.mobile,
    fullGoodReceiverAddress: order.receiver.address,
  }
}

const goodsRows = (order: Order, type: ReturnType, changed?: ReturnCase): ReturnableGoods[] =>
  returnableOf(order, changed)
    .filter(({ line, num }) => num > 0 && returnTypesOf(order, line).includes(type))
    .map(({ line, isGift, num, amount, onePrice }) => ({
      id: line.id,
      storeId: line.storeId ?? order.storeId,
      storeMpId: line.skuId,
      seriesParentId: line.productId,
      productCname: line.name,
      productPicPath: line.picture,
      standardStr: line.options,
      productPriceSale: line.price,
      productPricePoint: order.pointsPrice && order.pointsPrice / line.num,
      productItemNum: line.num,
      productSaleType: isGift ? productSaleTypes.gift : undefined,
      availableReturnProductItemNum: num,
      availableReturnProductAmount: toYuan(amount),
      onePrice: toYuan(onePrice),
    }))

function readReason(item: Partial<ReturnItemForm>, type: ReturnType, origin: string): ReturnReason {
  const reasonId = Number(item.returnReason)
  if (!settingLists[`RETURN_REASON_${type}`][reasonId]) throw refuse('请选择售后原因')
  const [pictures, videos] = [item.picList, item.videoList].map((files) => listOf(files).slice(0, 9))
  if (![...pictures, ...videos].every((file) => isUpload(file, origin))) throw refuse('图片还未上传成功，请重试')
  return {
    goodsStatus: Number(item.goodsStatus) || 0,
    way: Number(item.goodsReturnType) === pickedUp ? pickedUp : sentByMember,
    reasonId,
    remark: String(item.returnRemark ?? '').slice(0, 200),
    pictures,
    videos,
  }
}

/**
 * Reads an application for a return or refund. For sent goods, members may ask for less money than the goods are worth.
 * Higher amounts are lowered to that worth. Unsent goods are always refunded in full.
 */
function readApplication(call: MemberCall, changed?: ReturnCase) {
  const { body } = call
  const order = ownOrder(call, body.orderCode)
  const type = Number(body.type) as ReturnType
  const items = (Array.isArray(body.itemList) ? body.itemList : []) as Partial<ReturnItemForm>[]
  const wanted = items.map(({ soItemId, returnProductItemNum, applyUnionReturnAmount: amount }) => ({
    lineId: soItemId,
    num: Number(returnProductItemNum),
    asked: Number.isFinite(amount) ? toCents(amount!) : undefined,
  }))
  const lines = returnLinesOrRefusal(order, type, wanted, changed)
  if (typeof lines === 'string') throw refuse(lines)
  const reasons = items.map((item) => readReason(item, type, call.origin))
  // Gifts are returned together with their goods and have no reason of their own.
  const reasonFor = (lineId: number) =>
    reasons[items.findIndex(({ soItemId }) => sameId(soItemId, lineId))] ?? reasons[0]
  return { order, type, lines: lines.map((line) => ({ ...line, ...reasonFor(line.lineId) })) }
}

/**
 * Returns the data of a whole case. It has the remarks, pictures and videos of all lines, but only the reason of the
 * first line.
 */
function caseOf(type: ReturnType, lines: (ReturnedLine & ReturnReason)[]) {
  const all = (said: (reason: ReturnReason) => string[]) => [...new Set(lines.flatMap(said))]
  const { goodsStatus, way, reasonId } = lines[0]
  return {
    type,
    lines,
    goodsStatus,
    way,
    reasonId,
    remark: all(({ remark }) => (remark ? [remark] : [])).join('；'),
    pictures: all(({ pictures }) => pictures),
    videos: all(({ videos }) => videos),
  }
}

const path = '/oms-api/frontapi/myreverseordercenter'

export default services({
  [`GET ${path}/available/date/get`]: needsLogin((call) => {
    return now() <= returnableUntil(ownOrder(call, call.query.orderCode), Number(call.query.type) as ReturnType)
  }),
  [`GET ${path}/available/product/list`]: needsLogin((call) => {
    const { orderCode, type, returnId } = call.query
    const changed = returnId ? ownCase(call, returnId) : undefined
    return goodsRows(ownOrder(call, orderCode), Number(type) as ReturnType, changed)
  }),
  [`POST ${path}/order/return/add`]: needsLogin((call) => {
    const { order, type, lines } = readApplication(call)
    // Opens a case for each store, since stores handle the returns of their own goods. A refund for sent goods that the
    // member keeps is a single case, whatever the stores.
    const takerOf = (line: ReturnedLine) => (type === returnTypes.refundSent ? order.storeId : storeOfLine(order, line))
    return [...new Set(lines.map(takerOf))].map((storeId) => {
      const own = lines.filter((line) => takerOf(line) === storeId)
      return openReturn(order, caseOf(type, own)).id
    })
  }),
  [`POST ${path}/order/return/update`]: needsLogin((call) => {
    const one = ownCase(call, call.body.id)
    if (one.status !== applied) throw refuse('售后单已处理，不能再修改')
    if (one.orderCode !== String(call.body.orderCode)) throw refuse('订单不存在')
    const { type, lines } = readApplication(call, one)
    changeReturn(one, caseOf(type, lines))
  }),

  [`GET ${path}/query/list`]: needsLogin(({ query, member }) => {
    const keyword = String(query.frontKeyword ?? '').trim()
    const own = returnCases.filter((one) => one.memberId === member.id && !one.isHidden)
    const found = own
      .filter((one) => Number(query.soReturnStatus) !== soReturnStatuses.open || isReturnOpen(one))
      .filter(({ code, orderCode, lines }) => {
        const goods = orderOf(orderCode)!.lines.filter(({ id }) => lines.some(({ lineId }) => lineId === id))
        return [code, orderCode, ...goods.map(({ name }) => name)].some((text) => text.includes(keyword))
      })
      .toSorted((a, b) => b.createdAt - a.createdAt || b.id - a.id)
    return paged(found, query, recordOf)
  }),
  [`GET ${path}/order/return/get`]: needsLogin((call) => recordOf(ownCase(call, call.query.id))),
  [`GET ${path}/query/schedule/list`]: needsLogin((call): ReturnSchedule[] => {
    const { steps, pictures, videos } = ownCase(call, call.query.id)
    return steps.map(({ title, text, time }, index) => ({
      statusStr: title,
      reason: text,
      time: timeText(time),
      picList: index ? [] : pictures,
      vidList: index ? [] : videos,
    }))
  }),

  [`POST ${path}/order/return/cancel/update`]: needsLogin((call) => {
    const one = ownCase(call, call.body.id)
    // After a double tap, the second request finds the case already cancelled.
    if (one.status === applied) revokeReturn(one)
    else if (one.status !== revoked) throw refuse('售后单已处理，不能撤销')
    return recordOf(one)
  }),
  [`POST ${path}/order/return/delete`]: needsLogin((call) => {
    const one = ownCase(call, call.body.id)
    if (isReturnOpen(one)) throw refuse('售后完成后才能删除')
    one.isHidden = true
  }),
  [`POST ${path}/edit/logistics/update`]: needsLogin((call) => {
    const { returnCode, deliveryCompanyId, courierNumber } = call.body
    const one = ownCase(call, returnCases.find(({ code }) => code === returnCode)?.id)
    const carrier = settingLists.EXPRESS_CONFIG[deliveryCompanyId]
    if (!carrier || !/^[\w-]{5,18}$/.test(courierNumber)) throw refuse('请填写正确的物流信息')
    if (!waitsForParcel(one)) throw refuse(one.isSent ? '物流信息已提交' : '本次售后已结束，请重新申请')
    sendBack(one, carrier, courierNumber)
    return recordOf(one)
  }),
})

export const alternatives = defineAlternatives({
  [`GET ${path}/order/return/get`]({ data }) {
    for (const line of data.returnProduct) delete line.applyUnionReturnAmount
    data.createTime = serverTime(data.createTime)
  },
  [`GET ${path}/query/list`](response, { query }) {
    response.data = response.data.filter(({ returnProduct }: ReturnRecord) => hasGoodsNamed(returnProduct, query))
    for (const record of response.data) {
      record.orderCode = Number(record.orderCode)
      for (const line of record.returnProduct) delete line.num
    }
  },
  [`POST ${path}/order/return/cancel/update`]({ data }) {
    const [returnStatusStr, , returnStatusNote] = stateTexts[applied]
    Object.assign(data, { returnStatusStr, returnStatusNote })
  },
})
