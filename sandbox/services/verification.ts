import type { HandOut, PickupVerification, VerificationLine } from '@/api/verification'
import { sameId } from '@/utils/same-id'
import { maskMobile } from '../identity'
import { needsLogin, defineAlternatives, refuse, defineServices, type MemberCall } from '../service'
import {
  countFailedAttempt,
  handOutPieces,
  workingStationOf,
  orderByCode,
  pickupCodes,
  pieceCountsOf,
  storeById,
  failedAttemptCountOf,
  type Order,
  type OrderLine,
} from '../world'

const maxTries = 10

/**
 * Returns the order with this pickup code, if the goods are picked up at the member's own station. Codes of other
 * stations are refused like missing ones, so that nobody learns which codes exist.
 */
function orderByPickupCode({ member }: MemberCall, enteredCode: unknown): Order {
  const station = workingStationOf(member.id)
  if (!station) throw refuse('您没有可核销的自提点')
  const triesKey = `pickup ${member.id}`
  if (failedAttemptCountOf(triesKey) >= maxTries) throw refuse('核销码错误次数过多，请稍后再试')
  const code = pickupCodes.find((row) => row.code === String(enteredCode))
  const order = orderByCode(code?.orderCode)
  if (order?.stationId === station.id) return order
  countFailedAttempt(triesKey)
  throw refuse('核销码不存在，或不属于您的自提点')
}

function verificationLineOf(order: Order, line: OrderLine): VerificationLine {
  const { here, onTheWay, handedOut, refunding, refunded } = pieceCountsOf(order, line)
  return {
    id: line.id,
    businessId: order.code,
    productPicPath: line.picture,
    productName: line.name,
    standard: line.options,
    productPriceSale: line.price,
    canVerifyNum: here,
    verifiedNum: handedOut,
    unshippedNum: onTheWay,
    refundingNum: refunding,
    refundedNum: refunded,
  }
}

function pickupVerificationOf(order: Order): PickupVerification {
  const rows = order.lines.map((line) => verificationLineOf(order, line))
  return {
    orderCode: order.code,
    storeName: storeById(order.storeId)!.name,
    goodReceiverName: order.receiver.name,
    goodReceiverMobile: maskMobile(order.receiver.mobile),
    canVerificationList: rows.filter(({ canVerifyNum }) => canVerifyNum),
    verificationedList: rows.filter(({ verifiedNum }) => verifiedNum),
    unshippedVerificationList: rows.filter(({ unshippedNum }) => unshippedNum),
  }
}

/**
 * Hands goods out to their buyer. The request must name the number of pieces handed out before, or else two phones or a
 * repeated request could hand out the same goods twice.
 */
function handOutGoods(call: MemberCall) {
  const { verificationCode, verificationCodeList = [] } = call.body as HandOut
  const order = orderByPickupCode(call, verificationCode)
  const wanted = verificationCodeList.map(({ id, verifyNum, verifiedNum = 0 }) => {
    const line = order.lines.find((one) => sameId(one.id, id))
    const { here = 0, handedOut } = line ? pieceCountsOf(order, line) : {}
    const num = Number(verifyNum)
    if (!line || !(Number.isInteger(num) && num >= 1 && num <= here) || Number(verifiedNum) !== handedOut)
      throw refuse('商品数量已变化，请核对后重试')
    return { line, num }
  })
  if (!wanted.length) throw refuse('请选择核销商品')
  if (new Set(wanted.map(({ line }) => line)).size < wanted.length) throw refuse('商品重复，请核对后重试')
  handOutPieces(order, wanted)
  return pickupVerificationOf(order)
}

const servicePath = '/hermes-web/frontapi/communitygrouponverification/code'

export const alternatives = defineAlternatives({
  // A real service may also list order lines that were handed out before and have no more pieces at the station.
  [`GET ${servicePath}/get`]({ data }) {
    const { canVerificationList: open, verificationedList: done } = data as Required<PickupVerification>
    if (open.length) open.push(...done.filter(({ canVerifyNum }) => !canVerifyNum))
  },
})

export default defineServices({
  [`GET ${servicePath}/get`]: needsLogin((call) =>
    pickupVerificationOf(orderByPickupCode(call, call.query.verificationCode)),
  ),
  [`POST ${servicePath}/update`]: needsLogin(handOutGoods),
})
