import { makerKinds, makerStatuses, papersStatuses } from '@/api/codes/earning'
import type { MakerApplyForm, MakerOrderTotals } from '@/api/maker'
import { productByName, productAndSkuById, isOrdinaryProduct, products } from '../goods/goods'
import { hasBoughtOneOf, moneySpentBy } from '../order/distribution-levels'
import { paymentYuan } from '../order/order-money'
import { orders, type Order } from '../order/orders'
import { day, hour, now } from '../tools/clock'
import { seededInteger, seededPick } from '../tools/seeded-random'
import { totalYuan, toYuan } from '../tools/money'
import { nextId, table } from '../tools/table'
import { transactionsOf, amountsByPot } from './accounts'
import { memberById, members, type Member } from './members'
import { demoDocuments } from './demo-documents'

/** Identity and bank account of a maker. Numbers are stored in full here, and masked in responses. */
export interface MakerPapers extends MakerApplyForm {
  id: number
  memberId: number
  status: (typeof papersStatuses)[keyof typeof papersStatuses]
  auditRemark?: string
  sentAt: number
  /**
   * Time at which the maker has signed the payment provider's agreement. Until then, withdrawals from the account
   * `maker` are refused.
   */
  signedAt?: number
}

const [front, back, , bankCard] = demoDocuments

const demoMakerPapers = (
  memberId: number,
  name: string,
  fields: Partial<MakerPapers> = {},
): Omit<MakerPapers, 'id'> => {
  const { mobile } = memberById(memberId)!
  return {
    memberId,
    status: papersStatuses.approved,
    sentAt: now() - 300 * day,
    category: makerKinds.person,
    idCardFrontUrl: front.picture,
    idCardBackUrl: back.picture,
    idCardNo: front.reads!.number!,
    idCardName: name,
    bankUsername: name,
    bankNo: bankCard.reads!.card_number!,
    bankName: bankCard.reads!.bank_name!,
    bankPhone: mobile,
    contactName: name,
    contactMobile: mobile,
    provinceCode: '310000',
    provinceName: '上海市',
    cityCode: '310100',
    cityName: '上海市',
    regionCode: '310115',
    regionName: '浦东新区',
    detailAddress: '世纪大道100号',
    ...fields,
  }
}

export const makerPapers = table<MakerPapers>('makerPapers', () =>
  [
    demoMakerPapers(10001, front.reads!.name!, { signedAt: now() - 299 * day }),
    demoMakerPapers(10011, '陶桃'),
    demoMakerPapers(10012, '宁安'),
    demoMakerPapers(10014, '陆小鹿', { status: papersStatuses.underReview, sentAt: now() - day }),
    demoMakerPapers(10015, '李爸爸', { status: papersStatuses.refused, auditRemark: '身份证照片不清晰，请重新上传' }),
    demoMakerPapers(10016, '方杰'),
  ].map((papers, index) => ({ id: index + 1, ...papers })),
)

export const makerPapersOf = (memberId: number) => makerPapers.find((papers) => papers.memberId === memberId)

export function decideOnMakerPapers(papers: MakerPapers, makerStatus: 3 | 4 | 5, auditRemark?: string) {
  const maker = memberById(papers.memberId)
  if (papers.status !== papersStatuses.underReview || !maker) return
  Object.assign(papers, {
    status: makerStatus === makerStatuses.refused ? papersStatuses.refused : papersStatuses.approved,
    auditRemark,
  })
  maker.makerStatus = makerStatus
}

/**
 * Makes the member a maker. The maker's number comes from the member's id, so that nobody gets the number of a former
 * maker, which old links still contain.
 */
export function becomeMaker(member: Member, parentMakerNum: string) {
  const makerNum = String(800_000 + member.id)
  Object.assign(member, { makerNum, makerStatus: makerStatuses.papersMissing, parentMakerNum })
}

/**
 * To become a maker, a member must have bought one of these products, and have spent `spendingToBecomeMaker` yuan in
 * all.
 */
const goodsToBecomeMaker = '家用照片打印机 智能护眼台灯 头层牛皮德比鞋 枫木双翘滑板 烟酰胺身体乳 秦岭土蜂蜜'
  .split(' ')
  .map(productByName)
const spendingToBecomeMaker = 1000

export function makerConditions({ id, makerNum }: Member) {
  const [spent, hasBought] = [moneySpentBy(id), hasBoughtOneOf(id, goodsToBecomeMaker)]
  return {
    makerBuyOn: true,
    makerHistoryOrderExist: hasBought,
    makerMpIds: goodsToBecomeMaker.map((product) => product.id),
    makerPayTotalOn: true,
    makerPayTotal: spendingToBecomeMaker,
    makerHistoryOrderAmount: spent,
    makerCanApply: !makerNum && hasBought && spent >= spendingToBecomeMaker,
  }
}

export interface ShopWindowGoods {
  id: number
  memberId: number
  productId: number
  addedAt: number
  pinnedAt?: number
}

const ordinary = products.filter(isOrdinaryProduct)

export const shopWindowGoods = table<ShopWindowGoods>('windowGoods', () =>
  [10001, 10011, 10012].flatMap((memberId, shop) =>
    ordinary
      .filter((_, index) => index % 13 === 3 * shop)
      .slice(0, 14)
      .map((product, index) => ({
        id: 100 * shop + index + 1,
        memberId,
        productId: product.id,
        addedAt: now() - (20 + 9 * index) * day,
        pinnedAt: index === 5 ? now() - 3 * day : undefined,
      })),
  ),
)

/** Record that a member has opened a product in a maker's shop window. */
export interface ShopWindowVisit {
  id: number
  makerId: number
  memberId: number
  productId: number
  seenAt: number
}

export const shopWindowVisits = table<ShopWindowVisit>('windowVisits', () =>
  Array.from({ length: 36 }, (_, index) => ({
    id: index + 1,
    makerId: 10001,
    memberId: seededPick(members.slice(2), 'visitor', index).id,
    productId: seededPick(shopWindowGoods, 'visit', index).productId,
    seenAt: now() - (36 - index) * 2 * day - seededInteger(0, 600, 'visit', index) * 60_000 - hour,
  })),
)

export function saveShopWindowVisit(makerId: number, memberId: number, mpId: unknown) {
  const productId = productAndSkuById(mpId)?.product.id
  if (productId) shopWindowVisits.push({ id: nextId(shopWindowVisits), makerId, memberId, productId, seenAt: now() })
}

export const ordersWithMakerEarnings = (makerId: number) =>
  orders.filter(
    ({ earnings, paidAt, cancelledAt }) =>
      paidAt && !cancelledAt && earnings?.some(({ memberId, account }) => memberId === makerId && account === 'maker'),
  )

/**
 * Returns the number and amount of the orders in `sold`, and what the maker earns by them: `projectedAmount` in all,
 * `realAmount` without frozen money.
 */
export function makerOrderTotals(makerId: number, sold: Order[]): MakerOrderTotals {
  const codes = new Set(sold.map(({ code }) => code))
  const { outside, free } = amountsByPot(
    transactionsOf(makerId, 'maker').filter(({ orderCode }) => codes.has(orderCode ?? '')),
  )
  return {
    orderNum: sold.length,
    orderAmount: totalYuan(sold.map(paymentYuan)),
    projectedAmount: toYuan(0 - outside),
    realAmount: toYuan(free),
  }
}

/** Returns the members whom the maker has invited to the shop, or to become makers themselves. */
export const membersInvitedByMaker = ({ makerNum }: Member) =>
  members.filter(({ parentMakerNum }) => makerNum && parentMakerNum === makerNum)
