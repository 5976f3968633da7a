/*
 * Answers a maker's questions about the people behind the earnings: invited members and makers,
 * recommended merchants, buyers and visitors. Every handler requires a login and starts from the
 * records that belong to the logged-in maker, so request fields can only narrow, sort or page
 * them. Small helpers select the records and turn them into rows, and counts and lists share the
 * same selections. The world is only read, and other members' mobile numbers are masked in each
 * row.
 */
import { invitedTypes, visitorTypes } from '@/api/codes/earning'
import type { BuyerOrder, BuyerOrderGoods, CumulativeCustomer, MakerFootStep } from '@/api/maker'
import { maskMobile } from '../identity'
import { needsLogin, paged, refuse, services, type MemberCall } from '../service'
import {
  broughtBy,
  entryStatusTexts,
  goodsOf,
  memberById,
  merchantEntries,
  orderStatusText,
  ordersThrough,
  paidFor,
  papersOf,
  paymentAmount,
  soldThrough,
  storeOf,
  timeText,
  windowVisits,
  toYuan,
  type Member,
  type Order,
  type WindowVisit,
} from '../world'

/**
 * Whether a search text matches another member's mobile number. Only the visible digits or the whole number match, so
 * that nobody can find out the hidden digits one by one.
 */
const isNumber = (mobile: string, text: string) => mobile === text || maskMobile(mobile).includes(text)
/**
 * Missing and blank search texts both match everything, since includes() finds an empty text in
 * any string.
 */
const trimmedText = (text: unknown) => String(text ?? '').trim()

const isMaker = ({ makerNum }: Member) => !!makerNum
/**
 * The test of makerNum comes first so that a member without a number gets no entries, even if some
 * entries lack a number too.
 */
const entriesBy = ({ makerNum }: Member) => merchantEntries.filter((entry) => makerNum && entry.makerNum === makerNum)

/**
 * The amounts and the number of orders are limited to what the member bought through this maker.
 * beTime falls back to the joining date for makers who have sent no papers.
 */
function customerOf(maker: Member, member: Member): CumulativeCustomer {
  const bought = ordersThrough(maker.id).filter(({ memberId }) => memberId === member.id)
  const { orderNum, orderAmount, projectedAmount, realAmount } = soldThrough(maker.id, bought)
  return {
    id: member.id,
    makerMobile: maskMobile(member.mobile),
    makerFlag: isMaker(member) ? 1 : 0,
    status: 1,
    name: member.nickname,
    amount: orderAmount,
    num: orderNum,
    predictProfit: projectedAmount,
    realProfit: realAmount,
    bindTime: member.joinedAt,
    beTime: isMaker(member) ? (papersOf(member.id)?.sentAt ?? member.joinedAt) : undefined,
  }
}

/**
 * Yields merchants, all invited members or only the makers among them. A searchType that is
 * missing or unknown ends up in the makers' branch, but there the nickname isn't searched, since
 * that needs invitedTypes.makers exactly.
 */
function customers({ member: maker, body }: MemberCall): CumulativeCustomer[] {
  const text = trimmedText(body.keyWord)
  const type = Number(body.searchType)
  // A merchant's row keeps the member's order figures, but the fields after the spread come from
  // the entry. They must stay behind it, or the member's id, nickname and joining date would win.
  if (type === invitedTypes.merchants)
    return entriesBy(maker)
      .filter(({ orgName }) => orgName.includes(text))
      .map(({ id, memberId, orgName, status, sentAt }) => ({
        ...customerOf(maker, memberById(memberId)!),
        id,
        name: orgName,
        bindTime: sentAt,
        merchantStatus: status,
        merchantStatusStr: entryStatusTexts[status],
      }))
  return broughtBy(maker)
    .filter((member) => type === invitedTypes.members || isMaker(member))
    .filter(
      ({ mobile, nickname }) => isNumber(mobile, text) || (type === invitedTypes.makers && nickname.includes(text)),
    )
    .map((member) => customerOf(maker, member))
}

/**
 * The keys double as names of request fields, and their order decides which sort applies when a
 * request sets more than one.
 */
const sorts: Record<string, (customer: CumulativeCustomer) => unknown> = {
  bindTimeDesc: ({ bindTime }) => bindTime,
  numDesc: ({ num }) => num,
  amountDesc: ({ amount }) => amount,
  profitDesc: ({ predictProfit }) => predictProfit,
}

const buyerOrder = (order: Order): BuyerOrder => ({
  orderCode: order.code,
  orderStatusStr: orderStatusText[order.status],
  userMobile: maskMobile(memberById(order.memberId)?.mobile ?? ''),
  productAmount: paymentAmount(order),
  orderPaymentConfirmDateStr: timeText(order.paidAt!),
})

/**
 * Each line shows what was paid for it, not its list price, and names the order's store if it has
 * none of its own.
 */
const buyerGoods = (order: Order): BuyerOrderGoods[] =>
  order.lines.map((line) => ({
    mainPictureUrl: line.picture,
    mpName: line.name,
    productAmount: toYuan(paidFor(order, line)),
    productItemNum: line.num,
    storeName: storeOf(line.storeId ?? order.storeId)?.name,
  }))

/**
 * For the maker 800000, a visitor invited by 800000 is a member, or a maker if they also have a
 * number of their own. A visitor invited by 800001 is one of the others, as is one whose record
 * can't be found.
 */
function visitorType({ makerNum }: Member, { memberId }: WindowVisit) {
  const visitor = memberById(memberId)
  if (!visitor || visitor.parentMakerNum !== makerNum) return visitorTypes.others
  return isMaker(visitor) ? visitorTypes.makers : visitorTypes.members
}

/**
 * Visits to goods that no longer resolve are dropped here, so counts and lists skip them alike and
 * footStep can assert that the goods exist.
 */
const visitsTo = (maker: Member) =>
  windowVisits
    .filter(({ makerId, productId }) => makerId === maker.id && goodsOf(productId))
    .toSorted((a, b) => b.seenAt - a.seenAt)

/**
 * hasBuy looks at all orders the visitor placed through this maker, whether before or after the
 * visit. It becomes undefined when none contains the product, which keeps the field out of the
 * JSON.
 */
function footStep({ id, makerId, memberId, productId, seenAt }: WindowVisit): MakerFootStep {
  const { product } = goodsOf(productId)!
  const bought = ordersThrough(makerId).filter((order) => order.memberId === memberId)
  return {
    id,
    browsingTime: seenAt,
    makerMobile: maskMobile(memberById(memberId)?.mobile ?? ''),
    hasBuy: bought.some(({ lines }) => lines.some((line) => line.productId === productId)) || undefined,
    mpId: productId,
    mpPicUrl: product.pictures[0],
    mpName: product.name,
  }
}

export default services({
  'POST /agent-web/api/makerApi/cumulativeCustomerCount': needsLogin(({ member }) => {
    const brought = broughtBy(member)
    return {
      memberCount: brought.length,
      makerCount: brought.filter(isMaker).length,
      merchantCount: entriesBy(member).length,
    }
  }),
  'POST /agent-web/api/makerApi/cumulativeCustomer': needsLogin((call) => {
    const { body } = call
    // The value must be a real boolean, so the text "true" selects nothing and the default
    // applies. With amountDesc false, amounts of 30 and 80 give 1 * (30 - 80) = -50, so 30 comes
    // first; with true the sign flips.
    const sort = Object.keys(sorts).find((name) => typeof body[name] === 'boolean') ?? 'bindTimeDesc'
    const direction = body[sort] === false ? 1 : -1
    const valueOf = (customer: CumulativeCustomer) => Number(sorts[sort](customer))
    return paged(
      customers(call).toSorted((a, b) => direction * (valueOf(a) - valueOf(b))),
      body,
    )
  }),

  'POST /agent-web/api/makerApi/queryCustomerList': needsLogin(({ body, member }) => {
    // An order code is looked up only among the orders sold through this maker, so nobody can open
    // the goods of another maker's order.
    const sold = ordersThrough(member.id).toSorted((a, b) => b.paidAt! - a.paidAt!)
    if (body.orderCode) {
      const order = sold.find(({ code }) => code === body.orderCode)
      if (!order) throw refuse('订单不存在')
      return buyerGoods(order)
    }
    const text = trimmedText(body.searchCode)
    const found = sold.filter(
      ({ code, memberId }) => code.includes(text) || isNumber(memberById(memberId)?.mobile ?? '', text),
    )
    return paged(found, body, buyerOrder)
  }),

  'POST /agent-web/api/makerApi/makerFootStepQueryCount': needsLogin(({ member }) => {
    // The kinds are worked out once and then counted three times. Repeated visits by one person
    // count separately.
    const types = visitsTo(member).map((visit) => visitorType(member, visit))
    const count = (type: number) => types.filter((one) => one === type).length
    return {
      member: count(visitorTypes.members),
      maker: count(visitorTypes.makers),
      nonMember: count(visitorTypes.others),
    }
  }),
  'POST /agent-web/api/makerApi/makerFootStepQuery': needsLogin(({ body, member }) => {
    const { type, makerMobile } = body.filters ?? {}
    // The type is compared after Number(), so it may arrive as text. A visitor whose record is
    // missing has an empty number and passes only if no number is searched for.
    const found = visitsTo(member)
      .filter((visit) => !type || visitorType(member, visit) === Number(type))
      .filter(({ memberId }) => isNumber(memberById(memberId)?.mobile ?? '', trimmedText(makerMobile)))
    return paged(found, body, footStep)
  }),
})
