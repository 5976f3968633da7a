/*
 * Answers a member's requests about returns, refunds and exchanges: what can still be returned,
 * applying, changing, cancelling, hiding and entering the parcel number. Each handler first gets
 * the order or case through a lookup that throws a refusal unless it belongs to the member, and
 * then leaves the change itself to functions of `../world`, which holds the cases. Applications
 * pass through `readReturnApplication` and `caseFieldsOf`, for new and changed cases alike. On the
 * way out, `returnRecordOf` turns a case into the record that the pages get, with amounts in yuan
 * instead of cents. The store's decisions aren't made here. `alternatives` describes other forms
 * that some of the responses can take.
 */
import type { ReturnableGoods, ReturnItemForm, ReturnRecord, ReturnSchedule } from '@/api/after-sale'
import { productSaleTypes } from '@/api/codes/order'
import { returnShippingTypes, returnTypes, returnProgressSteps, returnListFilters } from '@/api/codes/return'
import { sameId } from '@/utils/same-id'
import { parseServerTime } from '@/utils/server-time'
import {
  toList,
  needsLogin,
  defineAlternatives,
  pageResponse,
  refuse,
  defineServices,
  type MemberCall,
} from '../service'
import { isPublicUpload } from '../uploads'
import {
  fullAddressOf,
  toCents,
  changeReturn,
  isReturnOpen,
  returnLinesOrRefusal,
  now,
  addReturnCase,
  orderByCode,
  returnableLinesOf,
  returnDeadlineOf,
  returnCases,
  returnStatus,
  returnTypesAllowedByStatus,
  returnTypeText,
  revokeReturn,
  sendBackDeadlineOf,
  markReturnAsSentBack,
  settingLists,
  storeById,
  timeText,
  awaitsReturnParcel,
  refundAmountsOf,
  toYuan,
  type Order,
  type ReturnCase,
  type ReturnedLine,
  type ReturnReason,
  type ReturnCaseType,
} from '../world'
import { hasGoodsNamed, ownOrder } from './own-order'

const { applied, accepted, refused, sending, exchanged, turnedBack, refunded, revoked } = returnStatus
const { pickedUp, sentByMember } = returnShippingTypes

/**
 * Returns a return or refund case of the member. Another member's case is refused like a missing one, so that nobody
 * learns which ids exist.
 */
function ownReturnCase({ member }: MemberCall, id: unknown): ReturnCase {
  const one = returnCases.find((one) => sameId(one.id, id))
  // A case that isn't found has an undefined `memberId`, which differs from the member's id, so
  // this one condition covers missing, foreign and hidden cases. After it, `one` is certain to
  // exist.
  if (one?.memberId !== member.id || one.isHidden) throw refuse('售后单不存在')
  return one
}

/**
 * Texts for each status of a case: its name, an explanation and a short note. An empty text is replaced by one from the
 * case's last step.
 */
const statusTexts: Record<number, [state: string, remark: string, note: string]> = {
  [applied]: ['待审核', '', '商家审核中'],
  [accepted]: ['退款中', '商家已同意，退款将原路退回', '退款办理中'],
  [refused]: ['审核未通过', '商家未同意本次申请，如有疑问请联系客服', '申请未通过'],
  [sending]: ['退货中', '商品已寄回，等待商家收货', '商家收货中'],
  [exchanged]: ['换货完成', '新商品已寄出，请注意查收', '换货已完成'],
  [turnedBack]: ['验货未通过', '退回的商品不符合要求，已为您寄回', '退货未通过'],
  [refunded]: ['退款成功', '', '退款已完成'],
  [revoked]: ['', '', ''],
}
function statusTextsOf(one: ReturnCase) {
  // Has to come before the table, which has no texts for an agreed case that still waits for the
  // member's parcel. The agreed status alone would announce a refund that is under way.
  if (awaitsReturnParcel(one)) {
    const day = timeText(sendBackDeadlineOf(one)).slice(0, 16)
    return ['待寄回', `请在${day}前寄回商品并填写物流信息`, '等待您寄回商品']
  }
  const [state, remark, note] = statusTexts[one.status]
  // The last step of the case has the details, such as a changed application or a refund to another account.
  const { title, text } = one.steps.at(-1)!
  // For a case that closed by itself, all three texts in the table are empty. With a last step
  // titled 已关闭, the state becomes 已关闭 and the note 申请已关闭.
  return [state || title, remark || text, note || `申请${title}`]
}

/**
 * Builds the progress bar of a case. Which steps it has depends on the type and on how the case
 * ended.
 */
function progressStepsOf(one: ReturnCase): ReturnRecord['roads'] {
  const { status, type } = one
  const [state, , note] = statusTextsOf(one)
  // `reached` counts the steps that are lit. Only the last lit step shows the current note, the
  // others repeat their name. The final step has a fixed index for the end instead of its
  // position.
  const makeProgressSteps = (names: string[], reached: number) =>
    names.map((name, index) => ({
      index: index === names.length - 1 ? returnProgressSteps.ended : index + 1,
      name,
      notes: index === reached - 1 ? note : name,
      light: index < reached,
    }))
  // A refused or cancelled case has ended early, whatever its type, so it gets a short bar with
  // both steps lit. The code below can rely on every other status.
  if (status === refused || status === revoked) return makeProgressSteps(['提交申请', state], 2)
  const isFirst = status === applied
  // Types below `giveBack` only move money, so there is no step for sending goods.
  if (type < returnTypes.giveBack)
    return makeProgressSteps(['提交申请', '商家处理', '退款成功'], isFirst ? 1 : status === refunded ? 3 : 2)
  const end = type === returnTypes.exchange ? '换货完成' : status === turnedBack ? '验货未通过' : '退款成功'
  // 1 step is lit before the decision, 2 once the store has agreed, 3 when the parcel is on its
  // way and 4 at the end. `isReturnOpen` also holds for undecided cases, so `isFirst` has to be
  // checked first.
  return makeProgressSteps(
    ['提交申请', '商家审核', '寄回商品', end],
    isFirst ? 1 : isReturnOpen(one) ? (one.isSent ? 3 : 2) : 4,
  )
}

/**
 * Used for single lines as well as for the whole case, since both carry the same reason fields.
 * Renames them to those of the response.
 */
const reasonFieldsOf = ({ goodsStatus, reasonId, remark, pictures, videos }: Partial<ReturnReason>) => ({
  goodsStatus,
  returnReasonId: reasonId,
  returnRemark: remark,
  picUrlList: pictures,
  returnVideoUrlList: videos,
})

/**
 * A line without a store of its own belongs to the store of the order. The line has to exist in
 * the order, or this throws.
 */
const storeIdOfLine = (order: Order, { lineId }: ReturnedLine) =>
  order.lines.find(({ id }) => id === lineId)!.storeId ?? order.storeId

/**
 * Throws if the order or the store no longer exists. The list then leaves out this case and still
 * shows the others.
 */
function returnRecordOf(one: ReturnCase): ReturnRecord {
  const order = orderByCode(one.orderCode)!
  // The first line can stand for all, because a new case holds goods of one store only. Just a
  // refund without a return may mix stores.
  const store = storeById(storeIdOfLine(order, one.lines[0]))!
  const { refund, type, way, compensation = 0 } = one
  // Lines without a reason of their own take that of the case. The set holds the texts, so two
  // lines with the same reason name it once. Reasons are looked up by type, as each type has its
  // own list.
  const reasons = new Set(
    one.lines.map(({ reasonId = one.reasonId }) => settingLists[`RETURN_REASON_${type}`][reasonId]),
  )
  const [state, remark] = statusTextsOf(one)
  const refundAmounts = type === returnTypes.exchange ? undefined : refundAmountsOf(one)
  // Also true while the application is undecided, so the expected amounts show up from the start.
  // It is false for a case that ended without a refund.
  const isAgreed = !!refund || isReturnOpen(one)
  // Turns 0 into null as well, so a source that got nothing back has no amount at all.
  const yuanOrNull = (amount?: number) => (amount ? toYuan(amount) : null)
  // An ended case that was refused or cancelled asks for no goods, so a return that closes because
  // no parcel came switches from 1 to 0.
  const needsGoodsBack =
    type >= returnTypes.giveBack && ![applied, refused, revoked].some((status) => status === one.status)
  // Cash and everything else are reported apart. If 15 yuan of goods were paid with 5 in cash,
  // `actualReturnAmount` is 5 and `actualReturnAccountAsset` 10, and the amounts for commission,
  // gift card and points are parts of these 10. Compensation is added to the cash.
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
    roads: progressStepsOf(one),
    returnProduct: one.lines.map((returned) => {
      const { id, lineId, num, asked } = returned
      const line = order.lines.find((line) => line.id === lineId)!
      // `pointsPrice` belongs to the whole order, so it is divided by the pieces of the line: 600
      // points for 3 pieces give 200 each. Orders without such a price pass on the empty value.
      return {
        ...reasonFieldsOf(returned),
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
    applyUnionReturnAmount: refundAmounts && toYuan(refundAmounts.goods),
    // Amount of the refund. As long as the refund isn't paid, this is the expected amount. Missing for exchanges, and
    // if the case has ended without a refund.
    actualUnionReturnAmount: refundAmounts && isAgreed ? toYuan(refundAmounts.goods) : undefined,
    actualReturnAmount: refund && toYuan(refund.cash + compensation),
    actualReturnAccountAsset: refund && toYuan(refund.goods - refund.cash),
    actualReturnCommission: yuanOrNull(refund?.commission),
    actualReturnGiftCard: yuanOrNull(refund?.giftCards),
    actualReturnPointMoney: yuanOrNull(refund?.points),
    freight: refundAmounts && isAgreed ? toYuan(refundAmounts.freight) : undefined,
    compensatoryAmount: compensation ? toYuan(compensation) : undefined,
    ...reasonFieldsOf(one),
    goodsReturnType: way,
    returnReasonIdStr: [...reasons].join('、'),
    isPickUp: Number(needsGoodsBack),
    sendBackStatus: Number(!!one.isSent),
    consigneeName: `${store.name}售后部`,
    consigneeMobile: '021-60001234',
    consigneeAddress: fullAddressOf(store),
    goodReceiverName: order.receiver.name,
    goodReceiverMobile: order.receiver.mobile,
    fullGoodReceiverAddress: order.receiver.address,
  }
}

/**
 * Lists the lines that the member can still pick for this type. Lines without free pieces and
 * lines whose status rules out the type are dropped. `editedCase` is the case that is being
 * changed, so that the pieces it holds can be told from those of other cases.
 */
const returnableGoodsRows = (order: Order, type: ReturnCaseType, editedCase?: ReturnCase): ReturnableGoods[] =>
  returnableLinesOf(order, editedCase)
    .filter(({ line, num }) => num > 0 && returnTypesAllowedByStatus(order, line).includes(type))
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

function readReason(item: Partial<ReturnItemForm>, type: ReturnCaseType, origin: string): ReturnReason {
  const reasonId = Number(item.returnReason)
  // The reason must be in the list for this type. This also catches a missing one, which becomes
  // NaN and matches no entry.
  if (!settingLists[`RETURN_REASON_${type}`][reasonId]) throw refuse('请选择售后原因')
  // The lists are cut to nine files before the check, so further files are neither checked nor
  // stored.
  const [pictures, videos] = [item.picList, item.videoList].map((files) => toList(files).slice(0, 9))
  if (![...pictures, ...videos].every((file) => isPublicUpload(file, origin))) throw refuse('图片还未上传成功，请重试')
  // Only the exact code for a pickup is accepted as such. Anything else, even a missing value,
  // means that the member sends the goods.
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
 * Reads an application for a return or refund. For sent goods, members may ask for less money than the goods are worth,
 * but never get more. Unsent goods are always refunded in full.
 */
function readReturnApplication(call: MemberCall, editedCase?: ReturnCase) {
  const { body } = call
  const order = ownOrder(call, body.orderCode)
  const type = Number(body.type) as ReturnCaseType
  const items = (Array.isArray(body.itemList) ? body.itemList : []) as Partial<ReturnItemForm>[]
  // Amounts arrive in yuan and are compared in cents. A value that isn't a finite number becomes
  // undefined, which is different from asking for 0.
  const wanted = items.map(({ soItemId, returnProductItemNum, applyUnionReturnAmount: amount }) => ({
    lineId: soItemId,
    num: Number(returnProductItemNum),
    asked: Number.isFinite(amount) ? toCents(amount!) : undefined,
  }))
  // Gives either the lines or the text of a refusal. Without `editedCase`, a change would be
  // checked against the pieces that the case itself has taken: a case for both of two pieces
  // couldn't be reduced to one.
  const lines = returnLinesOrRefusal(order, type, wanted, editedCase)
  if (typeof lines === 'string') throw refuse(lines)
  // The reasons have the same order as the items, so `reasonFor` can use an item's index. A gift
  // isn't among the items, so the index is −1, the lookup gives undefined and the first reason is
  // taken.
  const reasons = items.map((item) => readReason(item, type, call.origin))
  // Gifts are returned together with their goods and have no reason of their own.
  const reasonFor = (lineId: number) =>
    reasons[items.findIndex(({ soItemId }) => sameId(soItemId, lineId))] ?? reasons[0]
  return { order, type, lines: lines.map((line) => ({ ...line, ...reasonFor(line.lineId) })) }
}

/**
 * Returns the data of a whole case: the remarks, pictures and videos of all lines, but only the reason of the first
 * line.
 */
function caseFieldsOf(type: ReturnCaseType, lines: (ReturnedLine & ReturnReason)[]) {
  // The set keeps a picture or remark that several lines share from appearing twice.
  const collectFromLines = (select: (reason: ReturnReason) => string[]) => [...new Set(lines.flatMap(select))]
  const { goodsStatus, way, reasonId } = lines[0]
  // Empty remarks are dropped before joining, so 有划痕 and an empty one give 有划痕 without a
  // separator. The goods' status and the way of sending are taken from the first line, too, as the
  // case has one value for each.
  return {
    type,
    lines,
    goodsStatus,
    way,
    reasonId,
    remark: collectFromLines(({ remark }) => (remark ? [remark] : [])).join('；'),
    pictures: collectFromLines(({ pictures }) => pictures),
    videos: collectFromLines(({ videos }) => videos),
  }
}

const path = '/oms-api/frontapi/myreverseordercenter'

export default defineServices({
  [`GET ${path}/available/date/get`]: needsLogin((call) => {
    // The moment of the deadline itself still counts. The limit depends on the type, as exchanges
    // are possible for longer than returns.
    return now() <= returnDeadlineOf(ownOrder(call, call.query.orderCode), Number(call.query.type) as ReturnCaseType)
  }),
  [`GET ${path}/available/product/list`]: needsLogin((call) => {
    const { orderCode, type, returnId } = call.query
    // `returnId` is only sent when an existing case is being changed. The lookup refuses other
    // members' cases here, too.
    const editedCase = returnId ? ownReturnCase(call, returnId) : undefined
    return returnableGoodsRows(ownOrder(call, orderCode), Number(type) as ReturnCaseType, editedCase)
  }),
  [`POST ${path}/order/return/add`]: needsLogin((call) => {
    const { order, type, lines } = readReturnApplication(call)
    // Opens a case for each store, since stores handle the returns of their own goods. If the member keeps the goods
    // and only asks for money, there is a single case.
    const handlingStoreIdOf = (line: ReturnedLine) =>
      type === returnTypes.refundSent ? order.storeId : storeIdOfLine(order, line)
    // The set gives each store once. Goods from two stores lead to two cases, and the response
    // lists their ids.
    return [...new Set(lines.map(handlingStoreIdOf))].map((storeId) => {
      // The fields of a case are collected from its own lines only, so a remark about one store's
      // goods doesn't reach the other store.
      const own = lines.filter((line) => handlingStoreIdOf(line) === storeId)
      return addReturnCase(order, caseFieldsOf(type, own)).id
    })
  }),
  [`POST ${path}/order/return/update`]: needsLogin((call) => {
    const one = ownReturnCase(call, call.body.id)
    // Checked before the form is read, since the store has decided about the lines as they were.
    if (one.status !== applied) throw refuse('售后单已处理，不能再修改')
    // The application is read for the order named in the request. Without this check, the lines of
    // another order of the same member could end up in this case.
    if (one.orderCode !== String(call.body.orderCode)) throw refuse('订单不存在')
    const { type, lines } = readReturnApplication(call, one)
    changeReturn(one, caseFieldsOf(type, lines))
  }),

  [`GET ${path}/query/list`]: needsLogin(({ query, member }) => {
    // An empty keyword is contained in every text, so without a search all cases stay in the list.
    const keyword = String(query.frontKeyword ?? '').trim()
    const own = returnCases.filter((one) => one.memberId === member.id && !one.isHidden)
    // Filters for open cases only if the request asks for them. Any other value, or none, keeps
    // all.
    const found = own
      .filter((one) => Number(query.soReturnStatus) !== returnListFilters.open || isReturnOpen(one))
      .filter(({ code, orderCode, lines }) => {
        // Only goods that belong to the case can match the keyword, not the other goods of the
        // same order.
        const goods = orderByCode(orderCode)!.lines.filter(({ id }) => lines.some(({ lineId }) => lineId === id))
        return [code, orderCode, ...goods.map(({ name }) => name)].some((text) => text.includes(keyword))
      })
      .toSorted((a, b) => b.createdAt - a.createdAt || b.id - a.id)
    // Newest cases come first, and the higher id decides between cases of the same moment, so
    // pages don't change their order.
    return pageResponse(found, query, returnRecordOf)
  }),
  [`GET ${path}/order/return/get`]: needsLogin((call) => returnRecordOf(ownReturnCase(call, call.query.id))),
  [`GET ${path}/query/schedule/list`]: needsLogin((call): ReturnSchedule[] => {
    const { steps, pictures, videos } = ownReturnCase(call, call.query.id)
    // The pictures and videos belong to the application, so they are shown with the first step and
    // not repeated for later ones.
    return steps.map(({ title, text, time }, index) => ({
      statusStr: title,
      reason: text,
      time: timeText(time),
      picList: index ? [] : pictures,
      vidList: index ? [] : videos,
    }))
  }),

  [`POST ${path}/order/return/cancel/update`]: needsLogin((call) => {
    const one = ownReturnCase(call, call.body.id)
    // After a double tap, the second request finds the case already cancelled and succeeds, too.
    if (one.status === applied) revokeReturn(one)
    else if (one.status !== revoked) throw refuse('售后单已处理，不能撤销')
    return returnRecordOf(one)
  }),
  [`POST ${path}/order/return/delete`]: needsLogin((call) => {
    const one = ownReturnCase(call, call.body.id)
    // An open case has to stay visible, because the member may still have to act on it.
    if (isReturnOpen(one)) throw refuse('售后完成后才能删除')
    // The case is only hidden and stays in `returnCases`. From now on, the list skips it and
    // `ownReturnCase` treats it as missing.
    one.isHidden = true
  }),
  [`POST ${path}/edit/logistics/update`]: needsLogin((call) => {
    const { returnCode, deliveryCompanyId, courierNumber } = call.body
    // An unknown code gives an undefined id, so it ends in the same refusal as the code of another
    // member's case.
    const one = ownReturnCase(call, returnCases.find(({ code }) => code === returnCode)?.id)
    const carrier = settingLists.EXPRESS_CONFIG[deliveryCompanyId]
    // The number may have 5 to 18 letters, digits, underscores or hyphens. This comes before the
    // check of the case, so a wrong form is reported first even if the case has ended.
    if (!carrier || !/^[\w-]{5,18}$/.test(courierNumber)) throw refuse('请填写正确的物流信息')
    // Two situations end here: the parcel number was already entered, or the case no longer waits
    // for one, for example because its time is over.
    if (!awaitsReturnParcel(one)) throw refuse(one.isSent ? '物流信息已提交' : '本次售后已结束，请重新申请')
    markReturnAsSentBack(one, carrier, courierNumber)
    return returnRecordOf(one)
  }),
})

/**
 * These functions change a finished response in place. They work on the record built for this
 * response, not on the stored case.
 */
export const alternatives = defineAlternatives({
  [`GET ${path}/order/return/get`]({ data }) {
    for (const line of data.returnProduct) delete line.applyUnionReturnAmount
    // Replaces the time text by the parsed time, so the same field comes in another form.
    data.createTime = parseServerTime(data.createTime)
  },
  [`GET ${path}/query/list`](response, { query }) {
    // Runs the search again on the goods in the records. The loop below then changes only the
    // records that are left.
    response.data = response.data.filter(({ returnProduct }: ReturnRecord) => hasGoodsNamed(returnProduct, query))
    for (const record of response.data) {
      record.orderCode = Number(record.orderCode)
      for (const line of record.returnProduct) delete line.num
    }
  },
  [`POST ${path}/order/return/cancel/update`]({ data }) {
    // The answer to a cancellation gets the name and note of an undecided case, 待审核 and 商家审核中,
    // while its `returnStatus` still says that it is cancelled.
    const [returnStatusStr, , returnStatusNote] = statusTexts[applied]
    Object.assign(data, { returnStatusStr, returnStatusNote })
  },
})
