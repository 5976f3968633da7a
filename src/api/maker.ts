import type { PageName } from '@/kit/pages'
import { logUnlessRefused } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { withDefaults } from '@/utils/with-defaults'
import { minRequest, type RequestOptions, type ServerReply } from '@/utils/request/min-request'
import { loadAfterChanges, loadToShow } from '@/utils/send-in-turn'
import { postWithRetry, sendWithRetry, sendOnce } from '@/utils/sending'
import {
  getList,
  getOwnRecord,
  getRecord,
  getValue,
  rememberOwnRecord,
  postList,
  postRecord,
  postValue,
} from './requests'
import {
  type agreementStatuses,
  type bindingStatuses,
  type scannedPaperTypes,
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
import type { merchantEntryStatus } from './codes/store'
import type { DistributionApplyInfo } from './distribution'
import { findByTotal } from './find-outcome'
import type { Amount, Area, CodeOf, Id, Paging } from './types'

export interface MakerInfo {
  /** Id of the maker. The payment provider knows the maker as "C" followed by this id (`bizUserId`). */
  id: Id
  makerStatus: CodeOf<typeof makerStatuses>
  /**
   * Number of up to six digits that identifies the maker in invitations, and in the orders from which the maker earns
   * (`extField1`). Every maker must have one.
   */
  makerNum?: string
  /**
   * Mobile number that the maker has to verify with a code. The service sends this field before the number is verified,
   * too. Some digits may be masked.
   */
  makerMobile?: string
  /** The `makerNum` of the maker who has invited this person. Also sent for shoppers who aren't makers yet. */
  parentMakerNum?: string
  parentName?: string
  parentMobile?: string
  headPicUrl?: string
  /** Name on the maker's posters. */
  nickname?: string
  /** Name that is shown if `nickname` or `idCardName` is missing. */
  name?: string
  /**
   * Name on the identity card. Shown in the maker's shop and on the maker's own pages. If `getMakerByUserId` leaves it
   * out, visitors of the shop see the `name` instead.
   */
  idCardName?: string
  category?: MakerApplyForm['category']
  accountType?: MakerApplyForm['accountType']
  tlAuditStatus?: CodeOf<typeof agreementStatuses>
}

export interface MakerApplyForm {
  category: CodeOf<typeof makerKinds>
  /** Receiver of a sole trader's withdrawals: `company` or `owner`. Other makers have no choice. */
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

/**
 * Fields that repeat data of `MakerApplyForm` under other names. Sent for sole traders and companies. `companyBankNo`
 * and `companyBankName` are sent only if the bank account is the company's.
 */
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
  /** Reason why the staff has refused the papers that the maker sent. */
  auditRemark?: string
}

/**
 * Texts recognised in a photo of an identity card, a business licence or a bank card. Without the card's or licence's
 * number, the photo counts as unreadable.
 */
export interface CardAnalysis {
  // Number of the identity card.
  number?: string
  /** Name of the identity card's holder. For a business licence, this is the company's name. */
  name?: string
  // Fields of a business licence:
  /** Number of the business licence ("统一社会信用代码"). */
  registration_number?: string
  address?: string
  /** Date on which the company was founded, such as "2015年3月1日". */
  found_date?: string
  /**
   * Period for which the business licence is valid: "长期" (unlimited), or two dates joined by "至". The second date may
   * be "长期", too.
   */
  business_term?: string
  // Fields of a bank card:
  card_number?: string
  bank_name?: string
}

interface MakerGoodsQuery {
  pageNum: number
  pageSize: number
  /** 1 finds only products that makers may recommend. */
  enterPool?: 1
  /** Search text. "*****" finds all products. */
  keyword?: string
  /** Always 0, so that the search isn't limited to products that are sold for points. */
  is_point_mp: 0
  /** Always 0. The search isn't added to any search history, since the request has no `guid`. */
  historyType: 0
  areaCode?: Id
  sortType: CodeOf<typeof goodsSorts>
  /** Id of a single category from `getBackFirstCategory`. */
  categoryIds?: Id
  /** Ids of the products to which the search is limited. */
  mpIds?: Id[]
}

interface MakerProductQuery extends Paging {
  chineseName?: string
  /**
   * Always true. Despite the field's name, the service must not leave out the member's own goods: `userId` alone says
   * whose shop is meant, even if it is the member's own.
   */
  unOwn: boolean
  userId: Id
  firstCategoryId?: Id
  /**
   * Sorts by the time at which products were added: true for the latest first, false for the oldest first. Only one of
   * the sort fields is set.
   */
  createTimeSort?: boolean | null
  /**
   * Sorts by pieces sold: true for the most sold first, false for the least sold first. Only one of the sort fields is
   * set.
   */
  realVolume4saleSort?: boolean | null
  /**
   * Sorts by price: true for the cheapest first, false for the most expensive first. Only one of the sort fields is
   * set.
   */
  priceSort?: boolean | null
}

export interface MakerShopGoods {
  /** Id of the product's entry in the maker's shop. Needed to pin or remove the product. */
  id: Id
  mpId: Id
  productName?: string
  picUrl?: string
  /** Number of pieces sold. */
  volume4sale?: number
  storeId?: Id
  storeName?: string
  merchantId?: Id
  /** Above 0 if the product is pinned to the top of the maker's shop. */
  sortIndex?: number
}

export interface MakerPromotableGoods {
  mpId: Id
  mpName?: string
  picUrl?: string
  /** Number of pieces sold. */
  volume4sale?: number
  storeName?: string
  /**
   * Id of the product's first-level category, from `getBackFirstCategory`. Sent back as `firstCategoryId` when the
   * maker adds the product to their shop, which visitors can filter by category.
   */
  categoryId?: Id
}

/** Purchases from which a maker has earned so far. Shown in the maker's shop. */
export interface MakerFollowCount {
  buyPeopleNum: number
  /** Number of pieces bought. */
  buyProductNum: number
}

interface MakerCustomerQuery extends Paging {
  /** Search text: a member's mobile number, a maker's mobile number or name, or a merchant's name. */
  keyWord?: string
  searchType: CodeOf<typeof invitedTypes>
  /**
   * Sorts by the time of the invitation: true for the latest first, false for the oldest first. Only one of the sort
   * fields is set.
   */
  bindTimeDesc?: boolean | null
  /**
   * Sorts by the number of orders: true for the largest first, false for the smallest first. Only one of the sort
   * fields is set.
   */
  numDesc?: boolean | null
  /**
   * Sorts by the amount of the orders: true for the largest first, false for the smallest first. Only one of the sort
   * fields is set.
   */
  amountDesc?: boolean | null
  /**
   * Sorts by the income that the maker can expect (`predictProfit`): true for the largest first, false for the smallest
   * first. Only one of the sort fields is set.
   */
  profitDesc?: boolean | null
}

interface MakerCustomerCounts {
  memberCount: number
  makerCount: number
  merchantCount: number
}

/** A customer whom the maker has invited: a member, another maker or a merchant. */
export interface CumulativeCustomer {
  id: Id
  /** Mobile number of the customer, even if the customer isn't a maker. */
  makerMobile?: string
  /** 1 if the customer is a maker, too. */
  makerFlag?: number
  status?: CodeOf<typeof bindingStatuses>
  /** Name of the customer, if the customer is a maker or a merchant. */
  name?: string
  /** Total of the customer's orders through the maker so far. */
  amount?: Amount
  /** Number of the customer's orders through the maker so far. */
  num?: number
  /** Total income that the maker can expect from the customer's orders. */
  predictProfit?: Amount
  /** Part of `predictProfit` that has been released for withdrawal, even if the maker has withdrawn it since. */
  realProfit?: Amount
  bindTime?: number | string
  /** Time at which the customer became a maker. */
  beTime?: number | string
  merchantStatus?: CodeOf<typeof merchantEntryStatus>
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
  /** Amount paid for all pieces of the product together. */
  productAmount: Amount
  productItemNum: number
  storeName?: string
}

export interface MakerFootStep {
  id: Id
  browsingTime: number | string
  /** Mobile number of the visitor. */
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

/**
 * Totals of an income account, either for a maker's own income or for a member's income from sharing. A missing amount
 * means 0.
 */
export interface MakerAccountTotals {
  /** Income earned so far. */
  totalCommission?: Amount
  /** Income that can't be withdrawn yet, since buyers may still return their goods. */
  freezenAmount?: Amount
  /** Amount of the withdrawals that are being processed. */
  cashingOutAmount?: Amount
  /** Amount withdrawn so far. */
  cashedOutAmount?: Amount
  /** Income that can be withdrawn now. */
  balanceAmount?: Amount
}

/** Totals of the orders from which a maker earns. */
export interface MakerOrderTotals {
  orderNum: number
  /** Amount that the buyers have paid. */
  orderAmount: Amount
  /** Total income that the maker can expect from these orders. */
  projectedAmount: Amount
  /** Part of `projectedAmount` that has been released for withdrawal, even if the maker has withdrawn it since. */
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
  /**
   * Mobile number from the maker's record. Some digits may be masked, so the service has to send the verification code
   * to the number that it has stored itself.
   */
  phone: string
}

/**
 * States of a maker's papers that prove that the papers have arrived. Includes `approved`, since some services approve
 * papers at once.
 */
const receivedPapersStatuses: number[] = [papersStatuses.underReview, papersStatuses.approved]

export const earlierWithdrawalMessage = '您上次的提现申请已提交'

const noMaker: MakerInfo = { id: '', makerStatus: makerStatuses.none }
const ownMakerUrl = '/agent-web/api/makerApi/getMakerInfoByUserId'
const ownPapersUrl = '/agent-web/api/makerApi/getMakerApplyInfoByUserId'
export async function getMakerInfoByUserId(): Promise<ServerReply<MakerInfo>> {
  const ut = minCache.get('ut')
  const rememberPapers = rememberOwnRecord(ownPapersUrl)
  const response = await getOwnRecord<MakerInfo>(ownMakerUrl, logUnlessRefused, ({ makerStatus }) => makerStatus)
  const data = { ...noMaker, ...response.data }
  if (response.data) rememberPapers(data.makerStatus > makerStatuses.papersMissing)
  if (response.data && minCache.get('ut') === ut) {
    minCache.set('makerStatus', data.makerStatus)
    minCache.set('ownMakerNum', String(data.makerNum ?? ''))
  }
  return { ...response, data }
}
/**
 * Returns the maker whose shop the shopper visits, also for shoppers who aren't logged in. The app needs the name, the
 * picture and the `makerNum`, which is sent with purchases so that the maker earns from them.
 */
export const getMakerByUserId = (data: { userId: Id }) =>
  getRecord<MakerInfo>('/agent-web/api/makerApi/getMakerByUserId', data)
/**
 * Begins the shopper's registration as a maker. The papers, such as the identity card, follow by `addMakerApplyInfo`.
 * `makerNum` is that of the inviting maker, and is ignored if another maker has invited the shopper before.
 */
export const addMakerInfo = (data: { makerNum: string }) =>
  sendOnce({
    name: 'maker',
    content: data,
    send: () => minRequest.post('/agent-web/api/makerApi/addMakerInfo', data),
    find: async () => (await getMakerInfoByUserId()).data.makerStatus > makerStatuses.none,
  }).then(rememberOwnRecord(ownMakerUrl))
/**
 * Returns the `makerNum` of the maker who has invited the owner of a mobile number, or null. With `makerNum`, also
 * checks this referral code, which the shopper has typed. The service refuses a code that belongs to no maker.
 */
export async function checkMakerNum(data: { makerNum?: string; makerMobile?: string }) {
  const response = await postValue<string | null>('/agent-web/frontapi/checkMakerNum', data)
  return { ...response, data: Number(response.data) === 0 ? null : response.data }
}
/** Returns the conditions for becoming a maker, and which of them the shopper meets. */
export const getPersonalApplyInfo = () =>
  postRecord<DistributionApplyInfo>('/agent-web/api/agentApi/getPersonalApplyInfo').then(withDefaults({}))
const loadPapers = (reportRefusal?: typeof logUnlessRefused) =>
  getOwnRecord<MakerApplyInfo>(ownPapersUrl, reportRefusal)
/**
 * Returns the papers that the shopper has sent to become a maker. Numbers in them may be masked. The app sends masked
 * numbers back unchanged when the papers are corrected.
 */
export const getMakerApplyInfoByUserId = () => loadAfterChanges('makerPapers', loadPapers)
/**
 * Sends the papers for becoming a maker. After a refusal, they are sent again with their `id`. Afterwards, the `status`
 * of the papers must be `underReview` or `approved`, and the maker's `makerStatus` neither `papersMissing` nor
 * `refused`.
 */
export const addMakerApplyInfo = (data: MakerApplyForm & MakerLegalFields & { id?: Id }) =>
  sendOnce({
    name: 'maker papers',
    content: data,
    record: 'makerPapers',
    send: (options) =>
      minRequest.post('/agent-web/api/makerApi/addMakerApplyInfo', data, { ...options, noFormHasValue: !!data.id }),
    find: async () => receivedPapersStatuses.includes((await loadPapers(logUnlessRefused)).data?.status ?? 0),
  }).then(rememberOwnRecord(ownPapersUrl))
/**
 * Reads the text in a photo of a card or a licence. The app doesn't show the message of a refusal. For an identity card
 * or a licence, the form has a message of its own.
 */
export const cardAnalysis = (data: { type: CodeOf<typeof scannedPaperTypes>; url: string }) =>
  sendWithRetry(() => postRecord<CardAnalysis>('/membra-web/media/cardAnalysis', data))

/**
 * Searches for products that makers can add to their shop (`enterPool`), or for the products in `mpIds`, of which
 * shoppers have to buy one to become makers.
 */
export const getSearchGoods = (data: MakerGoodsQuery) =>
  getRecord<{ productList?: MakerPromotableGoods[]; totalCount: number }>('/search/frontapi/search/list', data)
export const getBackFirstCategory = () =>
  getList<{ id: Id; name?: string }>('/back-product-web/frontapi/category/getBackFirstCategory', {})
/** No page calls this yet. */
export const listMakerProducts = (data: object) => getValue('/agent-web/api/makerApi/listMakerProducts', data)
const loadShopWindow = (data: MakerProductQuery | { mpIds: Id[] }) =>
  postList<MakerShopGoods>('/agent-web/api/makerApi/makerProductQuery', data)
/**
 * Returns a page of the products in a maker's shop. With `mpIds` alone, returns only products with these ids that are
 * in the shopper's own shop.
 */
export const makerProductQuery = (...args: Parameters<typeof loadShopWindow>) =>
  loadToShow('window', () => loadShopWindow(...args))
const recordOf = (mpId: Id) => `window ${mpId}`
const isInOwnShopWindow = async (mpId: Id) => !!(await loadShopWindow({ mpIds: [mpId] })).data.length
/**
 * Adds a product to the maker's shop. Also sent for products that are already there, which must not be listed twice.
 */
export const makerProductAdd = (data: { mpId: Id; firstCategoryId?: Id }) =>
  sendOnce({
    name: `window ${data.mpId}`,
    record: recordOf(data.mpId),
    send: (options) => minRequest.post('/agent-web/api/makerApi/makerProductAdd', data, options),
    find: () => isInOwnShopWindow(data.mpId),
  })
export const deleteMakerProduct = ({ mpId, ...data }: { id: Id; mpId: Id }) =>
  sendOnce({
    name: `delete window ${data.id}`,
    record: recordOf(mpId),
    send: (options) => minRequest.post('/agent-web/api/makerApi/deleteMakerProduct', data, options),
    find: async () => !(await isInOwnShopWindow(mpId)),
  })
/** Pins a product to the top of the maker's shop, whichever way the other products are sorted. */
export const makerProductTop = ({ mpId, ...data }: { id: Id; mpId: Id }) =>
  postWithRetry('/agent-web/api/makerApi/makerProductTop', data, { record: recordOf(mpId) })
export const makerProductCancelTop = ({ mpId, ...data }: { id: Id; mpId: Id }) =>
  postWithRetry('/agent-web/api/makerApi/makerProductCancelTop', data, { record: recordOf(mpId) })
/**
 * Returns how many pieces were bought through a maker, and by how many people. `userId` is the member id of the maker.
 */
export const countFollow = (data: { userId: Id }) =>
  postRecord<MakerFollowCount>('/agent-web/api/makerApi/countFollow', data).then(
    withDefaults<MakerFollowCount>({ buyPeopleNum: 0, buyProductNum: 0 }),
  )

/** Returns the customers whom the maker has invited. */
export const cumulativeCustomer = (data: MakerCustomerQuery) =>
  postList<CumulativeCustomer>('/agent-web/api/makerApi/cumulativeCustomer', data)
export const cumulativeCustomerCount = () =>
  postRecord<MakerCustomerCounts>('/agent-web/api/makerApi/cumulativeCustomerCount', {}).then(
    withDefaults<MakerCustomerCounts>({ memberCount: 0, makerCount: 0, merchantCount: 0 }),
  )
/**
 * Returns the orders from which the maker earns. With `orderCode`, returns the products of this order. `searchCode` is
 * a mobile number or an order number.
 */
export const queryCustomerList = <T extends (Paging & { searchCode?: string }) | { orderCode: string }>(data: T) =>
  postList<T extends { orderCode: string } ? BuyerOrderGoods : BuyerOrder>(
    '/agent-web/api/makerApi/queryCustomerList',
    data,
  )
/** Records that the shopper has viewed a product in a maker's shop. `userId` is the member id of the maker. */
export const makerFootStepAdd = (data: { mpId: Id; userId: Id; storeId?: Id; merchantId?: Id }) =>
  minRequest.post('/agent-web/api/makerApi/makerFootStepAdd', data)
/** Returns the visits to products in the maker's shop, one row per visit. */
export const makerFootStepQuery = (data: MakerFootStepQuery) =>
  postList<MakerFootStep>('/agent-web/api/makerApi/makerFootStepQuery', data)
export const makerFootStepQueryCount = () =>
  postRecord<MakerFootStepCounts>('/agent-web/api/makerApi/makerFootStepQueryCount', {}).then(
    withDefaults<MakerFootStepCounts>({ member: 0, maker: 0, nonMember: 0 }),
  )

/**
 * Returns the totals of the maker's own income. With `accountType`, returns the totals of the member's income from
 * sharing. The totals are the only entry of the list.
 */
export const countCom = (data: { accountType?: CodeOf<typeof incomeAccounts> } = {}) =>
  loadAfterChanges('cashOut', () => postList<MakerAccountTotals>('/agent-web/makerOrder/countCom', data))
/**
 * Returns the totals of the orders from which the maker earns, in a period from "YYYY-MM-DD 00:00:00" to "YYYY-MM-DD
 * 23:59:59". Without a period, returns the totals of all these orders.
 */
export const countOrderByTime = (data: { startTime?: string; endTime?: string } = {}) =>
  postRecord<MakerOrderTotals>('/agent-web/makerOrder/countOrderByTime', data).then(
    withDefaults<MakerOrderTotals>({ orderNum: 0, orderAmount: 0, projectedAmount: 0, realAmount: 0 }),
  )
/**
 * Returns the withdrawals from both income accounts: the maker's own income and the income from sharing. `auditStatus`
 * is one of `cashOutStatuses`.
 */
export const listRecordsPage = (data: Paging & { filters: { auditStatus?: string; flag: 1 } }) =>
  postList<CashOutRecord>('/fintra-web/cashOut/listRecordsPage', data)
/**
 * Sends a withdrawal from either income account. The app never sends two withdrawals at the same time. Both would
 * appear in the same list, so the app couldn't tell which of them has arrived after a lost response.
 */
export const cashOutOnce = <Reply>(page: PageName, send: (options?: RequestOptions) => Promise<Reply>) =>
  sendOnce({
    name: 'cashOut',
    resultPage: page,
    waits: true,
    send,
    ...findByTotal(() => listRecordsPage({ page: 1, limit: 1, filters: { flag: 1 } })),
    earlierMessage: earlierWithdrawalMessage,
  })
/**
 * Withdraws income to the bank account in the maker's papers. The withdrawal needs the staff's approval.
 * `cashOutAmount` is the amount that leaves the balance, before any fees.
 */
export const cashOut = (data: { cashOutAmount: Amount }) =>
  cashOutOnce('crashRecord', (options) => minRequest.post('/agent-web/api/makerApi/cashOut', data, options))
/**
 * Sends a verification code to the maker's mobile number. Only the latest code is valid. After a lost response, the
 * shopper requests another code.
 */
export const sendVerificationCode = (data: PayoutPhone) =>
  minRequest.post('/membra-web/frontapi/allinpay/sendVerificationCode', {
    inviteType: 1,
    verificationCodeType: 9,
    ...data,
  })
/** Verifies the maker's mobile number with a code. The maker's status must not be `mobileUnverified` afterwards. */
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
 * Returns the url of the payment provider's page on which the maker signs the agreement for withdrawals. `id` is the id
 * of the maker. `jumpType` 1 means that the page opens in the app. After the signature, the maker's `tlAuditStatus`
 * must be `signed`.
 */
export const signAcctProtocol = (data: { id: Id; signType: CodeOf<typeof payeeTypes> }) =>
  postWithRetry<string>('/membra-web/allinpay/signAcctProtocol', { type: 'C', jumpType: 1, ...data })
