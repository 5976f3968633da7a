import type { PageName } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { orNone } from '@/utils/or-none'
import { minRequest, type ServerReply } from '@/utils/request/min-request'
import { askQuietly, quietly } from '@/utils/request/quietly'
import { postAgain, sendAgain, sendOnce } from '@/utils/sending'
import { getList, getOwn, getRecord, getValue, noteOwn, postList, postRecord, postValue } from './ask'
import type { DistributionApplyInfo } from './distribution'
import { byTotal } from './has-arrived'
import type { incomeAccounts } from './income-kind'
import type { Amount, Area, CodeOf, Id, Paging } from './types'

/** A `makerStatus`. */
export const mobileUnverified = 5

export interface MakerInfo {
  /** "C" and this id name the maker at the payment provider (`bizUserId`). */
  id: Id
  /** 0 no maker, 1 papers missing, 2 under review, 4 refused, 5 mobile number not verified, else active. */
  makerStatus: number
  makerNum?: string
  makerMobile?: string
  parentMakerNum?: string
  parentName?: string
  parentMobile?: string
  headPicUrl?: string
  nickname?: string
  name?: string
  idCardName?: string
  /** 1 a person, 2 a business of one's own, 3 a company. */
  category?: number
  /** 1 the company's account, 2 a private one. */
  accountType?: number
  /** 9 = the payout account is signed. */
  tlAuditStatus?: number
}

export interface MakerApplyForm {
  /** 1 a person, 2 a business of one's own, 3 a company. */
  category: number
  /** 1 the company's account, 2 a private one. */
  accountType?: number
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
  /** 1 under review, 2 approved, 3 refused. */
  status: number
  auditRemark?: string
}

/** 1 ID card, 2 business licence, 3 bank card: each fills its own fields. */
export interface CardAnalysis {
  number?: string
  name?: string
  registration_number?: string
  address?: string
  found_date?: string
  /** "长期" or two dates joined by "至". */
  business_term?: string
  card_number?: string
  bank_name?: string
}

interface MakerProductQuery extends Paging {
  chineseName?: string
  unOwn?: boolean
  /** Whose shop it is. */
  userId?: Id
  firstCategoryId?: Id
  /** Only the chosen order is set: true or false is its direction. */
  createTimeSort?: boolean | null
  realVolume4saleSort?: boolean | null
  priceSort?: boolean | null
}

/** A product in a maker's shop. */
export interface MakerShopGoods {
  id: Id
  mpId: Id
  productName?: string
  picUrl?: string
  volume4sale?: number
  storeId?: Id
  storeName?: string
  merchantId?: Id
  /** 0 = not pinned. */
  sortIndex?: number
}

export interface MakerPromotableGoods {
  mpId: Id
  mpName?: string
  picUrl?: string
  volume4sale?: number
  storeName?: string
  categoryId?: Id
}

export interface MakerFollowCount {
  buyPeopleNum: number
  buyProductNum: number
}

interface MakerCustomerQuery extends Paging {
  keyWord?: string
  /** 0 members, 1 makers, 2 merchants. */
  searchType: number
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

export interface CumulativeCustomer {
  id: Id
  makerMobile?: string
  makerFlag?: number
  /** 2 = no longer bound. */
  status?: number
  name?: string
  amount?: Amount
  num?: number
  predictProfit?: Amount
  realProfit?: Amount
  bindTime?: number | string
  beTime?: number | string
  merchantStatus?: number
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
  productAmount: Amount
  productItemNum: number
  storeName?: string
}

export interface MakerFootStep {
  id: Id
  browsingTime: number | string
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
  /** `type` 1 bound members, 2 bound makers, 3 members who aren't bound. */
  filters: { type: number; makerMobile?: string }
}

/** In yuan. What is missing is nothing. */
export interface MakerAccountTotals {
  totalCommission?: Amount
  freezenAmount?: Amount
  cashingOutAmount?: Amount
  cashedOutAmount?: Amount
  balanceAmount?: Amount
}

export interface MakerOrderTotals {
  orderNum: number
  orderAmount: Amount
  projectedAmount: Amount
  realAmount: Amount
}

export interface CashOutRecord {
  bankName?: string
  accountNo?: string
  cashAmount: Amount
  cashOutCode: string
  createTimeStr?: string
  /** 11 in progress, 12 succeeded, 13 failed. */
  auditStatus: number
  auditStatusStr?: string
}

interface PayoutPhone {
  bizUserId: string
  phone: string
  inviteType: 1
}

/** Under review, or approved at once. */
const papersTaken = [1, 2]
/** A `makerStatus`. */
const papersMissing = 1

export const earlierWithdrawal = '您上次的提现申请已提交'

const noMaker: MakerInfo = { id: '', makerStatus: 0 }
const ownMaker = '/agent-web/api/makerApi/getMakerInfoByUserId'
const ownPapers = '/agent-web/api/makerApi/getMakerApplyInfoByUserId'
export async function getMakerInfoByUserId(): Promise<ServerReply<MakerInfo>> {
  const ut = minCache.get('ut')
  const notePapers = noteOwn(ownPapers)
  const reply = await getOwn<MakerInfo>(ownMaker, quietly, ({ makerStatus }) => makerStatus)
  const data = { ...noMaker, ...reply.data }
  if (reply.data) notePapers(data.makerStatus > papersMissing)
  if (reply.data && minCache.get('ut') === ut) {
    minCache.set('makerStatus', data.makerStatus)
    minCache.set('ownMakerNum', String(data.makerNum ?? ''))
  }
  return { ...reply, data }
}
/** The maker whose shop is visited. */
export const getMakerByUserId = (data: { userId: Id }) =>
  getRecord<MakerInfo>('/agent-web/api/makerApi/getMakerByUserId', data, quietly)
/** Makes the shopper a maker under the one whose `makerNum` is given. */
export const addMakerInfo = (data: { makerNum: string }) =>
  sendOnce({
    name: 'maker',
    send: () => minRequest.post('/agent-web/api/makerApi/addMakerInfo', data),
    find: async () => (await getMakerInfoByUserId()).data.makerStatus > 0,
  }).then(noteOwn(ownMaker))
/** Resolves when the number may be used, with the number that the mobile is bound to already, if any. */
export async function checkMakerNum(data: { makerNum?: string; makerMobile?: string }) {
  const reply = await postValue<string | null>('/agent-web/frontapi/checkMakerNum', data, quietly)
  return { ...reply, data: Number(reply.data) === 0 ? null : reply.data }
}
/** What the shopper still lacks to become a maker. */
export const getPersonalApplyInfo = () =>
  postRecord<DistributionApplyInfo>('/agent-web/api/agentApi/getPersonalApplyInfo').then(orNone({}))
export const getMakerApplyInfoByUserId = () => getOwn<MakerApplyInfo>(ownPapers)
export const addMakerApplyInfo = (data: MakerApplyForm & MakerLegalFields & { id?: Id }) =>
  sendOnce({
    name: 'maker papers',
    send: () => minRequest.post('/agent-web/api/makerApi/addMakerApplyInfo', data, { noFormHasValue: !!data.id }),
    find: async () => papersTaken.includes((await askQuietly(getMakerApplyInfoByUserId)).data?.status ?? 0),
  }).then(noteOwn(ownPapers))
/** An unreadable picture fails without a toast: the form says so itself. */
export const cardAnalysis = (data: { type: 1 | 2 | 3; url: string }) =>
  sendAgain(() => postRecord<CardAnalysis>('/membra-web/media/cardAnalysis', data, quietly))

/** The goods that a maker can take into their shop. */
export const getSearchGoods = (data: object) =>
  getRecord<{ productList?: MakerPromotableGoods[]; totalCount: number }>('/search/frontapi/search/list', data)
export const getBackFirstCategory = () =>
  getList<{ id: Id; name?: string }>('/back-product-web/frontapi/category/getBackFirstCategory', {}, quietly)
export const listMakerProducts = (data: object) => getValue('/agent-web/api/makerApi/listMakerProducts', data)
/** A page of a maker's shop or, with `mpIds` alone, which of them the shopper's own shop has. */
export const makerProductQuery = (data: MakerProductQuery | { mpIds: Id[] }) =>
  postList<MakerShopGoods>('/agent-web/api/makerApi/makerProductQuery', data, 'mpIds' in data ? quietly : undefined)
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
/** Puts goods at the top of the maker's shop. */
export const makerProductTop = (data: { id: Id }) => postAgain('/agent-web/api/makerApi/makerProductTop', data)
export const makerProductCancelTop = (data: { id: Id }) =>
  postAgain('/agent-web/api/makerApi/makerProductCancelTop', data)
/** How much was bought in a maker's shop, and by how many. */
export const countFollow = (data: { userId: Id }) =>
  postRecord<MakerFollowCount>('/agent-web/api/makerApi/countFollow', data, quietly).then(
    orNone<MakerFollowCount>({ buyPeopleNum: 0, buyProductNum: 0 }),
  )

/** The maker's customers. */
export const cumulativeCustomer = (data: MakerCustomerQuery) =>
  postList<CumulativeCustomer>('/agent-web/api/makerApi/cumulativeCustomer', data)
export const cumulativeCustomerCount = () =>
  postRecord<MakerCustomerCounts>('/agent-web/api/makerApi/cumulativeCustomerCount', {}, quietly).then(
    orNone<MakerCustomerCounts>({ memberCount: 0, makerCount: 0, merchantCount: 0 }),
  )
/** Orders, or with `orderCode` the goods of that one. */
export const queryCustomerList = <T extends (Paging & { searchCode?: string }) | { orderCode: string }>(data: T) =>
  postList<T extends { orderCode: string } ? BuyerOrderGoods : BuyerOrder>(
    '/agent-web/api/makerApi/queryCustomerList',
    data,
  )
/** Notes that the shopper has looked at goods in a maker's shop. */
export const makerFootStepAdd = (data: { mpId: Id; userId: Id; storeId?: Id; merchantId?: Id }) =>
  minRequest.post('/agent-web/api/makerApi/makerFootStepAdd', data, quietly)
/** Who has looked at goods in the maker's shop. */
export const makerFootStepQuery = (data: MakerFootStepQuery) =>
  postList<MakerFootStep>('/agent-web/api/makerApi/makerFootStepQuery', data)
export const makerFootStepQueryCount = () =>
  postRecord<MakerFootStepCounts>('/agent-web/api/makerApi/makerFootStepQueryCount', {}, quietly).then(
    orNone<MakerFootStepCounts>({ member: 0, maker: 0, nonMember: 0 }),
  )

/** The totals are the list's only entry. */
export const countCom = (data: { accountType?: CodeOf<typeof incomeAccounts> } = {}) =>
  postList<MakerAccountTotals>('/agent-web/makerOrder/countCom', data)
/** All time, or from "YYYY-MM-DD 00:00:00" to "YYYY-MM-DD 23:59:59". */
export const countOrderByTime = (data: { startTime?: string; endTime?: string } = {}) =>
  postRecord<MakerOrderTotals>('/agent-web/makerOrder/countOrderByTime', data, quietly).then(
    orNone<MakerOrderTotals>({ orderNum: 0, orderAmount: 0, projectedAmount: 0, realAmount: 0 }),
  )
/** The withdrawals of a maker's income and of the share income. */
export const listRecordsPage = (data: Paging & { filters: { auditStatus?: string; flag?: Id } }) =>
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
/** Withdraws income. */
export const cashOut = (data: { cashOutAmount: Amount }) =>
  cashOutOnce('crashRecord', () => minRequest.post('/agent-web/api/makerApi/cashOut', data))
/** Only the latest code counts: who hasn't got one asks for another. */
export const sendVerificationCode = (data: PayoutPhone & { verificationCodeType: 9 }) =>
  minRequest.post('/membra-web/frontapi/allinpay/sendVerificationCode', data)
/** The maker's record tells whether the number is proved. */
export const bindPhone = (data: PayoutPhone & { verificationCode: string }) =>
  sendOnce({
    name: 'maker phone',
    send: () => minRequest.post('/membra-web/frontapi/allinpay/bindPhone', data),
    find: async () =>
      ![noMaker.makerStatus, mobileUnverified].includes((await getMakerInfoByUserId()).data.makerStatus),
  })
/** Answers the address of the signing page. `jumpType` 1: it opens in the app, 2: in an outside mini-program. */
export const signAcctProtocol = (data: { id: Id; type: 'C'; signType: Id; jumpType: 1 | 2 }) =>
  postAgain<string>('/membra-web/allinpay/signAcctProtocol', data)
