import { isRefusal } from '@/utils/failures'
import { orNone } from '@/utils/or-none'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { sendAgain } from '@/utils/sending'
import { getList, getValue, postList, postRecord, postValue } from './ask'
import type { changeTypes } from './codes/account'
import { type commissionProcesses, type distributorStatuses, incomeAccounts } from './codes/earning'
import type { ShareBizType } from './codes/share'
import type { Amount, CodeOf, Id, ItemPaging, Paging } from './types'

export interface CommissionAccount {
  /** The shopper is a distributor. */
  isCommission: boolean
  /** Can be withdrawn. */
  balanceAmount?: Amount
  /** Earned so far. */
  cumulateAmount?: Amount
  /** Earned yesterday. */
  cashedOutAmount?: Amount
  /** Can be withdrawn later. */
  freezenAmount?: Amount
  headPicUrl?: string
  nickname?: string
}

/**
 * What stands between the shopper and becoming a distributor or a maker: each `...On` is a condition in force. A distributor
 * has to meet any one of them, a maker all.
 */
export interface DistributionApplyInfo {
  canApply: CodeOf<typeof distributorStatuses>
  applyConRegisterOn?: boolean
  /** Buying one of `listApplyProducts`, and whether that was done. */
  applyConProductOn?: boolean
  historyOrderExist?: boolean
  applyConAmountOn?: boolean
  /** The amount to reach, and what was spent so far. */
  applyConAmountAccum?: Amount
  historyOrderAmount?: Amount
  /** All conditions for a maker are met: nobody can apply without it. */
  makerCanApply?: boolean
  /** Buying one of `makerMpIds`, and whether that was done. */
  makerBuyOn?: boolean
  makerHistoryOrderExist?: boolean
  makerPayTotalOn?: boolean
  /** The amount to reach, and what was spent so far. */
  makerPayTotal?: Amount
  makerHistoryOrderAmount?: Amount
  makerMpIds?: Id[]
}

interface InvitedCount {
  /** Elsewhere this name stands for texts: a number that is written as one stays so. */
  value?: number | string
}

/**
 * A distributor's level, and what leads to the next one: each `...On` is a condition in force, of which one is enough, each
 * `next...` what is to be reached. At the highest level there are none.
 */
export interface DistributionLevel {
  /** `listLevelProducts` is asked for the next one: this plus 1. */
  level: number
  /** Other calls take it as `customerType`. */
  type: number
  levelName?: string
  /** Buying one of `listLevelProducts`. */
  assignedProductOn?: boolean
  buyProduct?: boolean
  /** What the distributor has spent. */
  amountAccumOn?: boolean
  sumPaidAmount?: Amount
  nextSumPaidAmount?: Amount
  /** What others have spent on goods that the distributor promoted. */
  amountSpreadOn?: boolean
  sumPromoteAmount?: Amount
  nextSumPromoteAmount?: Amount
  /** What the distributor's team has spent. */
  amountGroupOn?: boolean
  groupAmount?: Amount
  nextGroupAmount?: Amount
  /** Members invited. */
  inviteCountOn?: boolean
  totalInviteCount?: number
  nextInvitedUserNum?: number
  /** Distributors invited. */
  inviteLevelCountOn?: boolean
  /** How many are invited, level by level. */
  inviteLevelCount?: JsonText<({ levelName: string } & InvitedCount)[]>
  /** How many are to be, at the same places. */
  nextInviteLevelCount?: JsonText<InvitedCount[]>
}

export interface DesignatedProduct {
  mpId: Id
  mpName?: string
  /** Its picture. */
  mpUrl?: string
}

export interface ProductCommission {
  primarySaleCom: Amount
  /** Set: `primarySaleCom` is yuan for each item. Not set: it is a percentage of the price, 5 for 5 %. */
  comCalcType?: number | boolean
}

export interface DistributionProduct extends DesignatedProduct, ProductCommission {
  /** The series, if `mpId` is one of its variants. */
  parentId?: Id
  attributeList?: { attValue?: string }[]
}

/** Somebody whom the distributor has invited. */
export interface DistributionCustomer {
  userMobile?: string
  /** As a member. */
  customerLevelName?: string
  bindTime?: string | number
  /** Spent so far. */
  sumPaidAmount?: Amount
  // As a distributor:
  levelName?: string
  agentTime?: string | number
}

/** All customers, and those who have become distributors, too. */
export const customerFilters = { all: { type: 0 }, distributors: { type: [8, 9], customerLevel: 1 } }

interface CustomerQuery extends Paging {
  filters: (typeof customerFilters)[keyof typeof customerFilters]
  /** By a single field, the largest or latest first. */
  sorts?: { field: 'bindTime' | 'sumPaidAmount'; asc: false }[]
}

export interface CommissionOrderDetail {
  /** Stands in `commissionSources`. */
  type: number
  typeName?: string
  /** The store's subsidy. */
  appendAmount1?: Amount
  /** The share of the sale. */
  appendAmount2?: Amount
  orderCode?: string
  orderTime?: string | number
  /** Of the invitation or upgrade. */
  createTime?: string | number
  /** Whose order, registration or upgrade it was, and the level reached. */
  userMobile?: string
  userLevelName?: string
  /** A store's member: what the store calls them, or else their own name. */
  ext?: { remarks?: string; nickname?: string; storeName?: string }
  /** Its parts as they are now, without a sign. The `type` stands in `commissionStates`. */
  commissionOrderFlowList?: { amount: Amount; type: number }[]
}

/** One movement of the commission account. */
export interface CommissionOrder {
  processType: CodeOf<typeof commissionProcesses>
  processTypeStr?: string
  createTime: string | number
  /** Without a sign. */
  changeAmount: Amount
  changeType: CodeOf<typeof changeTypes>
  /** What it was earned by: opens a page about it. */
  commissionOrderByOrderCodeDTO?: CommissionOrderDetail
}

interface CommissionOrderQuery extends Paging {
  /** "YYYY/MM/DD 00:00:00" and "YYYY/MM/DD 23:59:59". */
  startCreateTime?: string
  endCreateTime?: string
  processType?: CommissionOrder['processType']
}

interface QrImgRequest {
  bizType: CodeOf<typeof ShareBizType>
  /** What the `bizType` says, a record as JSON text. */
  bizValue: string
  /** The page that the code opens. */
  page: string
  /** Where the thing was shared already. */
  shareCode?: string
}

export const getCommissionAccount = (data: { userId: Id }, options?: RequestOptions) =>
  postRecord<CommissionAccount>('/membra-web/userAccount/getCommissionAccount', data, options).then(
    orNone<CommissionAccount>({ isCommission: false }),
  )
/** Whether the shopper is a distributor. Nothing when it is refused, which may mean that they are none. */
export async function hasCommissionAccount(userId: Id): Promise<boolean | undefined> {
  try {
    const { data } = await getCommissionAccount({ userId }, { isAside: true })
    return !!data.isCommission
  } catch (error) {
    if (!isRefusal(error)) throw error
  }
}
export const applyToBecomeAgent = (data: { userId: Id }) =>
  sendAgain(() => getValue('/agent-web/api/agentApi/applyToBecomeAgent', data))
/** What the shopper still lacks to become a distributor. */
export const getPersonalApplyInfo = (data: { userId: Id }) =>
  postRecord<DistributionApplyInfo>('/agent-web/api/agentApi/getPersonalApplyInfo', data).then(orNone({}))
export const getLevelInfo = (data: { userId: Id }) =>
  postRecord<DistributionLevel>('/agent-web/agent/levelInfo', data).then(
    orNone<DistributionLevel>({ level: 0, type: 0 }),
  )
/** The name of the distributor's level alone. */
export const getPersonalLevel = (data: { userId: Id }) =>
  postRecord<{ levelName?: string }>('/agent-web/api/agentApi/levelInfo', data)
/** The products that qualify for the application. */
export const getListApplyProducts = () => getList<DesignatedProduct>('/agent-web/ruleProduct/listApplyProducts')
/** The products that qualify for a level. */
export const getListLevalProducts = (data: { level: Id; customerType: DistributionLevel['type'] }) =>
  getList<DesignatedProduct>('/agent-web/api/rule/listLevelProducts', data)
export const getListDistributionProduct = (data: ItemPaging & { mpName?: string }) =>
  postRecord<{ listObj?: DistributionProduct[]; total: number }>(
    '/agent-web/api/distributionProductApi/listDistributionProductByParams',
    data,
  )
/** `flag`: the commission is shown. */
export const getEstimateProductCommission = (data: { mpId: Id }) =>
  postRecord<ProductCommission & { flag: boolean }>(
    '/agent-web/api/distributionProductApi/estimateProductCommission',
    data,
  )
export const getListCustomerPage = (data: CustomerQuery) =>
  postList<DistributionCustomer>('/agent-web/api/agentApi/listCustomerPage', data)
/** What came into the commission account and what left it. */
export const getCommissionOrderListNew = (data: CommissionOrderQuery) =>
  getList<CommissionOrder>('/membra-web/frontapi/communitygrouponcommission/commissionOrder/list', data)
// No page asks for these three:
export const getCommissionOrderList = (data: CommissionOrderQuery) =>
  postList<CommissionOrder>('/agent-web/commissionOrder/list', data)
export const getCommissionOrderDetail = (data: object) =>
  postRecord<CommissionOrderDetail>('/agent-web/commissionOrder/detail', data)
/** The totals of the share income. */
export const countShareCom = () =>
  minRequest.post('/agent-web/makerOrder/countCom', { accountType: incomeAccounts.share })
/**
 * A GIF as base64 text, without the head of a data URL. The printed code opens the page with a share code as its `scene`,
 * which never ends: `share/param/get` answers by it what was sent here.
 */
export const getQrImgBase64 = (data: QrImgRequest) => postValue<string>('/api/weixin/getQrImgBase64', data)
