import type { PageName } from '@/kit/pages'
import { noteFailure } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { orNone } from '@/utils/or-none'
import { minRequest, type ServerReply } from '@/utils/request/min-request'
import { postAgain, sendAgain, sendOnce } from '@/utils/sending'
import { getList, getOwn, getRecord, getValue, noteOwn, postList, postRecord, postValue } from './ask'
import {
  type agreementStatuses,
  type bindingStatuses,
  type cardTypes,
  type cashOutStatuses,
  type incomeAccounts,
  type invitedTypes,
  type makerKinds,
  makerStatuses,
  papersStatuses,
  type payeeTypes,
  type visitorTypes,
} from './codes/earning'
import type { goodsSorts } from './codes/search'
import type { entryStatus } from './codes/store'
import type { DistributionApplyInfo } from './distribution'
import { byTotal } from './has-arrived'
import type { Amount, Area, CodeOf, Id, Paging } from './types'

export interface MakerInfo {
  /** The maker's, by which "C" and this id name them at the payment provider (`bizUserId`). */
  id: Id
  makerStatus: CodeOf<typeof makerStatuses>
  /** Up to six digits. By it the maker invites others, and earns with what they buy: no maker is without one. */
  makerNum?: string
  /** The one to be proved by a code, and there before it is. It may be masked. */
  makerMobile?: string
  /** The inviter's, known before somebody becomes a maker, too. */
  parentMakerNum?: string
  parentName?: string
  parentMobile?: string
  headPicUrl?: string
  /** Posters prefer the nickname, the shop and the maker's own pages the name on the identity card. */
  nickname?: string
  name?: string
  idCardName?: string
  category?: MakerApplyForm['category']
  accountType?: MakerApplyForm['accountType']
  tlAuditStatus?: CodeOf<typeof agreementStatuses>
}

export interface MakerApplyForm {
  category: CodeOf<typeof makerKinds>
  /** A sole trader's choice: `company` or `owner`. */
  accountType?: CodeOf<typeof payeeTypes>
  idCardFrontUrl: string
  idCardBackUrl: string
  idCardNo: string
  idCardName: string
  businessLicenceUrl?: string
  businessLicenceNo?: string
  uniCredit?: string
  businessAddress?: string
  mainCompanyName?: string
  bankUsername?: string
  bankNo: string
  bankName: string
  companySubBankName?: string
  companyBankPayNum?: string
  companyBankProvince?: string
  companyBankCity?: string
  companyBankAddress?: Area[]
  bankPhone: string
  contactName: string
  contactMobile: string
  provinceCode: string
  provinceName: string
  cityCode: string
  cityName: string
  regionCode: string
  regionName: string
  detailAddress: string
}

/** The same facts once more, under the names that businesses and companies are kept by. */
export interface MakerLegalFields {
  legalName?: string
  legalPhone?: string
  legalIdCard?: string
  legalBankNo?: string
  legalBankName?: string
  legalBankPhone?: string
  companyBankNo?: string
  companyBankName?: string
}

export interface MakerApplyInfo extends MakerApplyForm {
  id: Id
  status: CodeOf<typeof papersStatuses>
  /** Why they were refused. */
  auditRemark?: string
}

/** What stands on a picture. Without its number it counts as unreadable. */
export interface CardAnalysis {
  // An identity card:
  number?: string
  /** The holder's, or on a licence the company's. */
  name?: string
  // A business licence:
  /** "统一社会信用代码" */
  registration_number?: string
  address?: string
  /** "2015年3月1日" */
  found_date?: string
  /** "长期" or two dates joined by "至". */
  business_term?: string
  // A bank card:
  card_number?: string
  bank_name?: string
}

interface MakerGoodsQuery {
  pageNum: number
  pageSize: number
  /** 1: only what makers may recommend. */
  enterPool?: 1
  /** "*****" asks for all that is recommended. */
  keyword?: string
  /** Always 0: no goods for points, and a search that nobody's history remembers. */
  is_point_mp: 0
  historyType: 0
  areaCode?: Id
  sortType: CodeOf<typeof goodsSorts>
  /** A single one of `getBackFirstCategory`. */
  categoryIds?: Id
  /** Only these. */
  mpIds?: Id[]
}

interface MakerProductQuery extends Paging {
  chineseName?: string
  /** Always true, and leaves nothing out: whose shop it is, be it the member's own, says the `userId`. */
  unOwn: boolean
  userId: Id
  firstCategoryId?: Id
  /** Only the chosen order is set. True: what came last, sold most or costs least is first; false turns it round. */
  createTimeSort?: boolean | null
  realVolume4saleSort?: boolean | null
  priceSort?: boolean | null
}

/** A product in a maker's shop. */
export interface MakerShopGoods {
  /** Its place there, by which it is pinned and removed. */
  id: Id
  mpId: Id
  productName?: string
  picUrl?: string
  /** Pieces sold. */
  volume4sale?: number
  storeId?: Id
  storeName?: string
  merchantId?: Id
  /** Above 0: pinned. */
  sortIndex?: number
}

export interface MakerPromotableGoods {
  mpId: Id
  mpName?: string
  picUrl?: string
  /** Pieces sold. */
  volume4sale?: number
  storeName?: string
  /** One of `getBackFirstCategory`: the maker's shop takes it over with the goods. */
  categoryId?: Id
}

/** So far. */
export interface MakerFollowCount {
  buyPeopleNum: number
  /** Pieces. */
  buyProductNum: number
}

interface MakerCustomerQuery extends Paging {
  /** A member's mobile number, a maker's number or name, a merchant's name. */
  keyWord?: string
  searchType: CodeOf<typeof invitedTypes>
  /** Only the chosen order is set. True: the latest or largest is first; false turns it round. */
  bindTimeDesc?: boolean | null
  numDesc?: boolean | null
  amountDesc?: boolean | null
  profitDesc?: boolean | null
}

interface MakerCustomerCounts {
  memberCount: number
  makerCount: number
  merchantCount: number
}

/** Somebody whom the maker has invited. */
export interface CumulativeCustomer {
  id: Id
  /** The customer's own. */
  makerMobile?: string
  /** 1: a member who has become a maker, too. */
  makerFlag?: number
  status?: CodeOf<typeof bindingStatuses>
  /** The maker's or merchant's. */
  name?: string
  /** What they have bought for through the maker so far, and in how many orders. */
  amount?: Amount
  num?: number
  /** What that should bring the maker in all, and what of it can be withdrawn. */
  predictProfit?: Amount
  realProfit?: Amount
  bindTime?: number | string
  /** When they became a maker. */
  beTime?: number | string
  merchantStatus?: CodeOf<typeof entryStatus>
  merchantStatusStr?: string
}

export interface BuyerOrder {
  orderCode: string
  orderStatusStr?: string
  userMobile?: string
  productAmount: Amount
  orderPaymentConfirmDateStr?: string
}

export interface BuyerOrderGoods {
  mainPictureUrl?: string
  mpName?: string
  /** Paid for all pieces together. */
  productAmount: Amount
  productItemNum: number
  storeName?: string
}

export interface MakerFootStep {
  id: Id
  browsingTime: number | string
  /** The visitor's. */
  makerMobile?: string
  hasBuy?: boolean | number
  mpId: Id
  mpPicUrl?: string
  mpName?: string
}

interface MakerFootStepCounts {
  member: number
  maker: number
  nonMember: number
}

interface MakerFootStepQuery extends Paging {
  filters: { type: CodeOf<typeof visitorTypes>; makerMobile?: string }
}

/** What is missing is nothing. */
export interface MakerAccountTotals {
  /** Earned so far. */
  totalCommission?: Amount
  /** Can be withdrawn later: the buyers may still return their goods. */
  freezenAmount?: Amount
  /** On the way, and withdrawn so far. */
  cashingOutAmount?: Amount
  cashedOutAmount?: Amount
  /** Can be withdrawn now. */
  balanceAmount?: Amount
}

/** Orders that the maker earns with. */
export interface MakerOrderTotals {
  orderNum: number
  /** What the buyers paid. */
  orderAmount: Amount
  /** What that should bring the maker in all, and what of it can be withdrawn. */
  projectedAmount: Amount
  realAmount: Amount
}

export interface CashOutRecord {
  bankName?: string
  accountNo?: string
  cashAmount: Amount
  cashOutCode: string
  createTimeStr?: string
  auditStatus: CodeOf<typeof cashOutStatuses>
  auditStatusStr?: string
}

interface PayoutPhone {
  bizUserId: string
  /** As the maker's record tells it, maybe masked: the code goes to the number that stands there. */
  phone: string
}

/** Some approve them at once. */
const papersTaken: number[] = [papersStatuses.underReview, papersStatuses.approved]

export const earlierWithdrawal = '您上次的提现申请已提交'

const noMaker: MakerInfo = { id: '', makerStatus: makerStatuses.none }
const ownMaker = '/agent-web/api/makerApi/getMakerInfoByUserId'
const ownPapers = '/agent-web/api/makerApi/getMakerApplyInfoByUserId'
export async function getMakerInfoByUserId(): Promise<ServerReply<MakerInfo>> {
  const ut = minCache.get('ut')
  const notePapers = noteOwn(ownPapers)
  const reply = await getOwn<MakerInfo>(ownMaker, noteFailure, ({ makerStatus }) => makerStatus)
  const data = { ...noMaker, ...reply.data }
  if (reply.data) notePapers(data.makerStatus > makerStatuses.papersMissing)
  if (reply.data && minCache.get('ut') === ut) {
    minCache.set('makerStatus', data.makerStatus)
    minCache.set('ownMakerNum', String(data.makerNum ?? ''))
  }
  return { ...reply, data }
}
/**
 * The maker whose shop is visited, by guests, too. They need the name, the picture and the `makerNum`, by which whoever buys
 * there names the maker.
 */
export const getMakerByUserId = (data: { userId: Id }) =>
  getRecord<MakerInfo>('/agent-web/api/makerApi/getMakerByUserId', data)
/** Makes the shopper a maker under the one whose `makerNum` is given. The papers come next. */
export const addMakerInfo = (data: { makerNum: string }) =>
  sendOnce({
    name: 'maker',
    send: () => minRequest.post('/agent-web/api/makerApi/addMakerInfo', data),
    find: async () => (await getMakerInfoByUserId()).data.makerStatus > makerStatuses.none,
  }).then(noteOwn(ownMaker))
/**
 * For somebody who registers with this mobile number, which comes as it was typed: answers the `makerNum` of the maker who
 * has invited them already, if any. Refuses a `makerNum` that is no maker's.
 */
export async function checkMakerNum(data: { makerNum?: string; makerMobile?: string }) {
  const reply = await postValue<string | null>('/agent-web/frontapi/checkMakerNum', data)
  return { ...reply, data: Number(reply.data) === 0 ? null : reply.data }
}
/** What the shopper still lacks to become a maker. */
export const getPersonalApplyInfo = () =>
  postRecord<DistributionApplyInfo>('/agent-web/api/agentApi/getPersonalApplyInfo').then(orNone({}))
/** Numbers may come masked, and go out again as they came. */
export const getMakerApplyInfoByUserId = (end?: typeof noteFailure) => getOwn<MakerApplyInfo>(ownPapers, end)
/** First, and again with their `id` after a refusal. The maker's status is `underReview` then. */
export const addMakerApplyInfo = (data: MakerApplyForm & MakerLegalFields & { id?: Id }) =>
  sendOnce({
    name: 'maker papers',
    send: () => minRequest.post('/agent-web/api/makerApi/addMakerApplyInfo', data, { noFormHasValue: !!data.id }),
    find: async () => papersTaken.includes((await getMakerApplyInfoByUserId(noteFailure)).data?.status ?? 0),
  }).then(noteOwn(ownPapers))
/** An unreadable picture fails without a toast: the form says so itself. */
export const cardAnalysis = (data: { type: CodeOf<typeof cardTypes>; url: string }) =>
  sendAgain(() => postRecord<CardAnalysis>('/membra-web/media/cardAnalysis', data))

/** The goods that a maker can take into their shop, and those that one has to buy to become a maker. */
export const getSearchGoods = (data: MakerGoodsQuery) =>
  getRecord<{ productList?: MakerPromotableGoods[]; totalCount: number }>('/search/frontapi/search/list', data)
export const getBackFirstCategory = () =>
  getList<{ id: Id; name?: string }>('/back-product-web/frontapi/category/getBackFirstCategory', {})
/** No page asks for it. */
export const listMakerProducts = (data: object) => getValue('/agent-web/api/makerApi/listMakerProducts', data)
/** A page of a maker's shop or, with `mpIds` alone, which of them the shopper's own shop has. */
export const makerProductQuery = (data: MakerProductQuery | { mpIds: Id[] }) =>
  postList<MakerShopGoods>('/agent-web/api/makerApi/makerProductQuery', data)
const isInWindow = async (mpId: Id) => !!(await makerProductQuery({ mpIds: [mpId] })).data.length
export const makerProductAdd = (data: { mpId: Id; firstCategoryId?: Id }) =>
  sendOnce({
    name: `window ${data.mpId}`,
    send: () => minRequest.post('/agent-web/api/makerApi/makerProductAdd', data),
    find: () => isInWindow(data.mpId),
  })
export const deleteMakerProduct = ({ mpId, ...data }: { id: Id; mpId: Id }) =>
  sendOnce({
    name: `delete window ${data.id}`,
    send: () => minRequest.post('/agent-web/api/makerApi/deleteMakerProduct', data),
    find: async () => !(await isInWindow(mpId)),
  })
/** Puts goods at the top of the maker's shop, however the others are sorted. */
export const makerProductTop = (data: { id: Id }) => postAgain('/agent-web/api/makerApi/makerProductTop', data)
export const makerProductCancelTop = (data: { id: Id }) =>
  postAgain('/agent-web/api/makerApi/makerProductCancelTop', data)
/** How much was bought in a maker's shop, and by how many. */
export const countFollow = (data: { userId: Id }) =>
  postRecord<MakerFollowCount>('/agent-web/api/makerApi/countFollow', data).then(
    orNone<MakerFollowCount>({ buyPeopleNum: 0, buyProductNum: 0 }),
  )

/** The maker's customers. */
export const cumulativeCustomer = (data: MakerCustomerQuery) =>
  postList<CumulativeCustomer>('/agent-web/api/makerApi/cumulativeCustomer', data)
export const cumulativeCustomerCount = () =>
  postRecord<MakerCustomerCounts>('/agent-web/api/makerApi/cumulativeCustomerCount', {}).then(
    orNone<MakerCustomerCounts>({ memberCount: 0, makerCount: 0, merchantCount: 0 }),
  )
/** Orders that the maker earns with, or with `orderCode` the goods of that one. `searchCode`: a mobile or order number. */
export const queryCustomerList = <T extends (Paging & { searchCode?: string }) | { orderCode: string }>(data: T) =>
  postList<T extends { orderCode: string } ? BuyerOrderGoods : BuyerOrder>(
    '/agent-web/api/makerApi/queryCustomerList',
    data,
  )
/** Notes that the shopper has looked at goods in the shop of the maker with this `userId`. */
export const makerFootStepAdd = (data: { mpId: Id; userId: Id; storeId?: Id; merchantId?: Id }) =>
  minRequest.post('/agent-web/api/makerApi/makerFootStepAdd', data)
/** Who has looked at goods in the maker's shop. */
export const makerFootStepQuery = (data: MakerFootStepQuery) =>
  postList<MakerFootStep>('/agent-web/api/makerApi/makerFootStepQuery', data)
export const makerFootStepQueryCount = () =>
  postRecord<MakerFootStepCounts>('/agent-web/api/makerApi/makerFootStepQueryCount', {}).then(
    orNone<MakerFootStepCounts>({ member: 0, maker: 0, nonMember: 0 }),
  )

/** The totals are the list's only entry. */
export const countCom = (data: { accountType?: CodeOf<typeof incomeAccounts> } = {}) =>
  postList<MakerAccountTotals>('/agent-web/makerOrder/countCom', data)
/** All time, or from "YYYY-MM-DD 00:00:00" to "YYYY-MM-DD 23:59:59". */
export const countOrderByTime = (data: { startTime?: string; endTime?: string } = {}) =>
  postRecord<MakerOrderTotals>('/agent-web/makerOrder/countOrderByTime', data).then(
    orNone<MakerOrderTotals>({ orderNum: 0, orderAmount: 0, projectedAmount: 0, realAmount: 0 }),
  )
/** The withdrawals of a maker's income and of the share income. `auditStatus` is one of `cashOutStatuses`. */
export const listRecordsPage = (data: Paging & { filters: { auditStatus?: string; flag: 1 } }) =>
  postList<CashOutRecord>('/fintra-web/cashOut/listRecordsPage', data)
/** One list shows the withdrawals of both accounts, so one waits for the other. */
export const cashOutOnce = <Reply>(place: PageName, send: () => Promise<Reply>) =>
  sendOnce({
    name: 'cashOut',
    place,
    waits: true,
    send,
    ...byTotal(() => listRecordsPage({ page: 1, limit: 1, filters: { flag: 1 } })),
    earlier: earlierWithdrawal,
  })
/**
 * Withdraws the maker's income to the bank account of the papers. The staff reviews it. The amount is what leaves the
 * balance, before any fees.
 */
export const cashOut = (data: { cashOutAmount: Amount }) =>
  cashOutOnce('crashRecord', () => minRequest.post('/agent-web/api/makerApi/cashOut', data))
/** Only the latest code counts: who hasn't got one asks for another. */
export const sendVerificationCode = (data: PayoutPhone) =>
  minRequest.post('/membra-web/frontapi/allinpay/sendVerificationCode', {
    inviteType: 1,
    verificationCodeType: 9,
    ...data,
  })
/** The maker's status isn't `mobileUnverified` any more then. */
export const bindPhone = (data: PayoutPhone & { verificationCode: string }) =>
  sendOnce({
    name: 'maker phone',
    send: () => minRequest.post('/membra-web/frontapi/allinpay/bindPhone', { inviteType: 1, ...data }),
    async find() {
      const { makerStatus } = (await getMakerInfoByUserId()).data
      return makerStatus !== makerStatuses.none && makerStatus !== makerStatuses.mobileUnverified
    },
  })
/**
 * Answers the address of the payment provider's page, where the maker (`id`) signs for withdrawals. `jumpType` 1: it opens in
 * the app. Once it is signed, the maker's `tlAuditStatus` is `signed`.
 */
export const signAcctProtocol = (data: { id: Id; signType: CodeOf<typeof payeeTypes> }) =>
  postAgain<string>('/membra-web/allinpay/signAcctProtocol', { type: 'C', jumpType: 1, ...data })
