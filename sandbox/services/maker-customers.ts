/*
 * Serves the lists in which makers follow the members they invited, the merchants they
 * recommended, the orders they earn from and the visits to their goods. Handlers take the maker
 * from the login, never from the request, and collect that maker's records from the shared world.
 * The lists are then filtered, sorted and paged, while the count handlers use the same selections,
 * so that counts and unfiltered lists agree. Nothing here changes the world, and mobile numbers
 * leave only in masked form.
 */
import { invitedTypes, visitorTypes } from '@/api/codes/earning'
import type { BuyerOrder, BuyerOrderGoods, CumulativeCustomer, MakerFootStep } from '@/api/maker'
import { maskMobile } from '../identity'
import { needsLogin, pageResponse, refuse, defineServices, type MemberCall } from '../service'
import {
  membersInvitedByMaker,
  merchantApplicationStatusTexts,
  productAndSkuById,
  memberById,
  merchantApplications,
  orderStateOf,
  ordersWithMakerEarnings,
  amountPaidForLine,
  makerPapersOf,
  paymentYuan,
  makerOrderTotals,
  storeById,
  timeText,
  shopWindowVisits,
  toYuan,
  type Member,
  type Order,
  type ShopWindowVisit,
} from '../world'

/**
 * Whether a search text matches another member's mobile number. Only the visible digits or the whole number match, so
 * that nobody can find out the hidden digits one by one.
 */
const matchesMobile = (mobile: string, text: string) => mobile === text || maskMobile(mobile).includes(text)
/**
 * A blank search text is trimmed to nothing, which includes() finds in any string, so such a
 * search filters nothing out.
 */
const trimmedText = (text: unknown) => String(text ?? '').trim()

const isMaker = ({ makerNum }: Member) => !!makerNum
/**
 * Without the check of makerNum, a member who has no number would match entries that have none
 * either.
 */
const merchantEntriesRecommendedBy = ({ makerNum }: Member) =>
  merchantApplications.filter((entry) => makerNum && entry.makerNum === makerNum)

/**
 * The figures cover only the orders that ordersWithMakerEarnings returns for this maker, not
 * everything the member bought. A member without such orders still gets a row.
 */
function makerCustomerRow(maker: Member, member: Member): CumulativeCustomer {
  const bought = ordersWithMakerEarnings(maker.id).filter(({ memberId }) => memberId === member.id)
  const { orderNum, orderAmount, projectedAmount, realAmount } = makerOrderTotals(maker.id, bought)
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
    beTime: isMaker(member) ? (makerPapersOf(member.id)?.sentAt ?? member.joinedAt) : undefined,
  }
}

/**
 * Filters first and builds rows last, so totals are computed for matches only. Members are
 * searched by mobile number, makers also by nickname, merchants by the organisation's name alone.
 * A missing or unknown searchType yields makers only, because just invitedTypes.members lets other
 * members through.
 */
function makerCustomerRows({ member: maker, body }: MemberCall): CumulativeCustomer[] {
  const text = trimmedText(body.keyWord)
  const type = Number(body.searchType)
  // The member's row is spread first, so that the application's own id, name and sending time
  // replace those of the member. Sorting by bindTime therefore goes by the sending time here.
  if (type === invitedTypes.merchants)
    return merchantEntriesRecommendedBy(maker)
      .filter(({ orgName }) => orgName.includes(text))
      .map(({ id, memberId, orgName, status, sentAt }) => ({
        ...makerCustomerRow(maker, memberById(memberId)!),
        id,
        name: orgName,
        bindTime: sentAt,
        merchantStatus: status,
        merchantStatusStr: merchantApplicationStatusTexts[status],
      }))
  return membersInvitedByMaker(maker)
    .filter((member) => type === invitedTypes.members || isMaker(member))
    .filter(
      ({ mobile, nickname }) =>
        matchesMobile(mobile, text) || (type === invitedTypes.makers && nickname.includes(text)),
    )
    .map((member) => makerCustomerRow(maker, member))
}

/**
 * Each key is also the request field that selects the sort. If a request sets several, the first
 * key in this order wins.
 */
const customerSortValues: Record<string, (customer: CumulativeCustomer) => unknown> = {
  bindTimeDesc: ({ bindTime }) => bindTime,
  numDesc: ({ num }) => num,
  amountDesc: ({ amount }) => amount,
  profitDesc: ({ predictProfit }) => predictProfit,
}

const buyerOrderRow = (order: Order): BuyerOrder => ({
  orderCode: order.code,
  orderStatusStr: orderStateOf(order).text,
  userMobile: maskMobile(memberById(order.memberId)?.mobile ?? ''),
  productAmount: paymentYuan(order),
  orderPaymentConfirmDateStr: timeText(order.paidAt!),
})

/**
 * The store of the line takes precedence, and the order's store is used only for lines that name
 * none.
 */
const buyerGoodsRows = (order: Order): BuyerOrderGoods[] =>
  order.lines.map((line) => ({
    mainPictureUrl: line.picture,
    mpName: line.name,
    productAmount: toYuan(amountPaidForLine(order, line)),
    productItemNum: line.num,
    storeName: storeById(line.storeId ?? order.storeId)?.name,
  }))

/**
 * Goes by the visitor's present record, not by the time of the visit. Having an own makerNum isn't
 * enough to count as a maker: a maker invited by somebody else belongs to the others.
 */
function visitorTypeOf({ makerNum }: Member, { memberId }: ShopWindowVisit) {
  const visitor = memberById(memberId)
  if (!visitor || visitor.parentMakerNum !== makerNum) return visitorTypes.others
  return isMaker(visitor) ? visitorTypes.makers : visitorTypes.members
}

/**
 * Leaves out visits to products that can't be found, which visitRow relies on when it asserts that
 * the product exists.
 */
const shopWindowVisitsTo = (maker: Member) =>
  shopWindowVisits
    .filter(({ makerId, productId }) => makerId === maker.id && productAndSkuById(productId))
    .toSorted((a, b) => b.seenAt - a.seenAt)

/**
 * hasBuy is undefined instead of false when the visitor hasn't bought the product through this
 * maker, so JSON omits the field.
 */
function visitRow({ id, makerId, memberId, productId, seenAt }: ShopWindowVisit): MakerFootStep {
  const { product } = productAndSkuById(productId)!
  const bought = ordersWithMakerEarnings(makerId).filter((order) => order.memberId === memberId)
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

export default defineServices({
  'POST /agent-web/api/makerApi/cumulativeCustomerCount': needsLogin(({ member }) => {
    const brought = membersInvitedByMaker(member)
    return {
      memberCount: brought.length,
      makerCount: brought.filter(isMaker).length,
      merchantCount: merchantEntriesRecommendedBy(member).length,
    }
  }),
  'POST /agent-web/api/makerApi/cumulativeCustomer': needsLogin((call) => {
    const { body } = call
    // Only a boolean selects a sort, and false reverses it. With numDesc false the direction is 1,
    // so customers with 1 and 3 orders compare as 1 - 3 = -2 and the smaller number comes first.
    // Without any boolean the latest bindTime comes first.
    const sort = Object.keys(customerSortValues).find((name) => typeof body[name] === 'boolean') ?? 'bindTimeDesc'
    const direction = body[sort] === false ? 1 : -1
    const sortValueOf = (customer: CumulativeCustomer) => Number(customerSortValues[sort](customer))
    return pageResponse(
      makerCustomerRows(call).toSorted((a, b) => direction * (sortValueOf(a) - sortValueOf(b))),
      body,
    )
  }),

  'POST /agent-web/api/makerApi/queryCustomerList': needsLogin(({ body, member }) => {
    // Both the search and the lookup of one order start from the maker's own orders, so the code
    // of another maker's order is refused just like an unknown one.
    const sold = ordersWithMakerEarnings(member.id).toSorted((a, b) => b.paidAt! - a.paidAt!)
    if (body.orderCode) {
      const order = sold.find(({ code }) => code === body.orderCode)
      if (!order) throw refuse('订单不存在')
      return buyerGoodsRows(order)
    }
    const text = trimmedText(body.searchCode)
    const found = sold.filter(
      ({ code, memberId }) => code.includes(text) || matchesMobile(memberById(memberId)?.mobile ?? '', text),
    )
    return pageResponse(found, body, buyerOrderRow)
  }),

  'POST /agent-web/api/makerApi/makerFootStepQueryCount': needsLogin(({ member }) => {
    // Counts visits, not distinct visitors. Each visit has exactly one kind, so the three numbers
    // add up to all listed visits.
    const types = shopWindowVisitsTo(member).map((visit) => visitorTypeOf(member, visit))
    const countVisitors = (type: number) => types.filter((one) => one === type).length
    return {
      member: countVisitors(visitorTypes.members),
      maker: countVisitors(visitorTypes.makers),
      nonMember: countVisitors(visitorTypes.others),
    }
  }),
  'POST /agent-web/api/makerApi/makerFootStepQuery': needsLogin(({ body, member }) => {
    // Without a type, visits of all kinds pass. Despite its name, makerMobile is compared with the
    // visitor's number.
    const { type, makerMobile } = body.filters ?? {}
    const found = shopWindowVisitsTo(member)
      .filter((visit) => !type || visitorTypeOf(member, visit) === Number(type))
      .filter(({ memberId }) => matchesMobile(memberById(memberId)?.mobile ?? '', trimmedText(makerMobile)))
    return pageResponse(found, body, visitRow)
  }),
})
