import { isRefusal } from '@/utils/failures'
import { withDefaults } from '@/utils/with-defaults'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { sendWithRetry } from '@/utils/sending'
import { getList, getValue, postList, postRecord, postValue } from './requests'
import type { transactionDirections } from './codes/account'
import { type commissionTransactionTypes, type distributorStatuses, incomeAccounts } from './codes/earning'
import type { ShareBizType } from './codes/share'
import type { Amount, CodeOf, Id, ItemPaging, Paging } from './types'

export interface CommissionAccount {
  /** Whether the member is a distributor. */
  isCommission: boolean
  /** Commission that can be withdrawn. */
  balanceAmount?: Amount
  /** Commission that was earned in all. */
  cumulateAmount?: Amount
  /** Commission that was earned yesterday, despite the field's name. */
  cashedOutAmount?: Amount
  /** Commission that is still frozen, and can be withdrawn later. */
  freezenAmount?: Amount
  headPicUrl?: string
  nickname?: string
}

/**
 * Conditions for becoming a distributor or a maker. A condition applies if its `...On` field is true. Distributors have
 * to meet one of their conditions, makers all of them.
 */
export interface DistributionApplyInfo {
  canApply: CodeOf<typeof distributorStatuses>
  applyConRegisterOn?: boolean
  /** Whether buying one of the `listApplyProducts` is a condition for distributors. */
  applyConProductOn?: boolean
  /** Whether the member has bought one of the `listApplyProducts`. */
  historyOrderExist?: boolean
  applyConAmountOn?: boolean
  /** Amount that a distributor must have spent. */
  applyConAmountAccum?: Amount
  /** Amount that the member has spent so far. */
  historyOrderAmount?: Amount
  /** Whether the member meets all conditions for makers. Otherwise the member can't apply. */
  makerCanApply?: boolean
  /** Whether buying one of the `makerMpIds` is a condition for makers. */
  makerBuyOn?: boolean
  /** Whether the member has bought one of the `makerMpIds`. */
  makerHistoryOrderExist?: boolean
  makerPayTotalOn?: boolean
  /** Amount that a member must have spent to become a maker. */
  makerPayTotal?: Amount
  /** Amount that the member has spent so far. */
  makerHistoryOrderAmount?: Amount
  makerMpIds?: Id[]
}

interface InvitedCount {
  /** Number of distributors. May be a text, since the request client converts no fields named `value`. */
  value?: number | string
}

/**
 * A distributor's level, and the conditions for the next level. Only conditions whose `...On` field is true count, and
 * one of them is enough. The `next...` fields are targets. At the highest level, there are no conditions.
 */
export interface DistributionLevel {
  /** Current level. For the next level's products, the app sends this number plus 1 to `listLevelProducts`. */
  level: number
  /** Type of distributor. The app sends it to `listLevelProducts` as `customerType`. */
  type: number
  levelName?: string
  /** Whether buying one of the `listLevelProducts` is a condition. */
  assignedProductOn?: boolean
  /** Whether the distributor has bought one of the `listLevelProducts`. */
  buyProduct?: boolean
  /** Whether the distributor's own spending is a condition. */
  amountAccumOn?: boolean
  /** Amount that the distributor has spent so far. */
  sumPaidAmount?: Amount
  /** Amount that the distributor has to spend. */
  nextSumPaidAmount?: Amount
  /** Whether sales of promoted goods are a condition. */
  amountSpreadOn?: boolean
  /** Amount that others have spent on goods promoted by the distributor. */
  sumPromoteAmount?: Amount
  /** Amount that others have to spend on goods promoted by the distributor. */
  nextSumPromoteAmount?: Amount
  /** Whether the spending of the distributor's team is a condition. */
  amountGroupOn?: boolean
  /** Amount that the team has spent so far. */
  groupAmount?: Amount
  /** Amount that the team has to spend in all for the next level. */
  nextGroupAmount?: Amount
  /** Whether inviting members is a condition. */
  inviteCountOn?: boolean
  /** Number of members invited so far. */
  totalInviteCount?: number
  /** Number of members to invite. */
  nextInvitedUserNum?: number
  /** Whether inviting distributors is a condition. */
  inviteLevelCountOn?: boolean
  /** Number of distributors invited so far, for each level. */
  inviteLevelCount?: JsonText<({ levelName: string } & InvitedCount)[]>
  /** Number of distributors to invite for the next level. Same order as `inviteLevelCount`. */
  nextInviteLevelCount?: JsonText<InvitedCount[]>
}

export interface DesignatedProduct {
  mpId: Id
  mpName?: string
  /** Picture of the product. */
  mpUrl?: string
}

export interface ProductCommission {
  primarySaleCom: Amount
  /**
   * Unit of `primarySaleCom`. If this field is set, the commission is in yuan per piece. Otherwise, the commission is a
   * percentage of the price, such as 5 for 5 %.
   */
  comCalcType?: number | boolean
}

export interface DistributionProduct extends DesignatedProduct, ProductCommission {
  /** Id of the product, if `mpId` is one of its variants. */
  parentId?: Id
  attributeList?: { attValue?: string }[]
}

/** A person whom the distributor has invited. */
export interface DistributionCustomer {
  userMobile?: string
  /** Name of the person's level as a member. */
  customerLevelName?: string
  bindTime?: string | number
  /** Amount that the person has spent so far. */
  sumPaidAmount?: Amount
  /** Name of the person's level as a distributor. */
  levelName?: string
  /** Time at which the person became a distributor. */
  agentTime?: string | number
}

/** Filters for the list of customers. `distributors` finds only customers who have become distributors themselves. */
export const customerFilters = { all: { type: 0 }, distributors: { type: [8, 9], customerLevel: 1 } }

interface CustomerQuery extends Paging {
  filters: (typeof customerFilters)[keyof typeof customerFilters]
  /**
   * Sort order of the list: by one field, with the largest or latest value first. If missing, the order doesn't matter.
   */
  sorts?: { field: 'bindTime' | 'sumPaidAmount'; asc: false }[]
}

export interface CommissionOrderDetail {
  /** Type of commission: one of the numbers in `commissionTypesBySource`. */
  type: number
  typeName?: string
  /** Part of the commission that comes as a subsidy from the store. */
  appendAmount1?: Amount
  /** Part of the commission that is a share of the sale. */
  appendAmount2?: Amount
  orderCode?: string
  orderTime?: string | number
  /** Time at which the person was invited or reached a new level. */
  createTime?: string | number
  /** Mobile number of the person who has ordered, registered or reached a new level. */
  userMobile?: string
  userLevelName?: string
  /**
   * The buyer, and the store of the order. `remarks` is the name that the store has given to the buyer. If `remarks` is
   * missing, the app shows the buyer's `nickname`.
   */
  ext?: { remarks?: string; nickname?: string; storeName?: string }
  /**
   * Parts of the commission, each with its current state. Amounts have no sign. `type` is one of the numbers in
   * `commissionTransactionTypesByState`.
   */
  commissionOrderFlowList?: { amount: Amount; type: number }[]
}

/** A transaction of the commission account. */
export interface CommissionOrder {
  processType: CodeOf<typeof commissionTransactionTypes>
  processTypeStr?: string
  createTime: string | number
  /** Amount of commission in this transaction, without a sign. */
  changeAmount: Amount
  changeType: CodeOf<typeof transactionDirections>
  /** Source of the commission, such as an order. The app opens a page with its details. */
  commissionOrderByOrderCodeDTO?: CommissionOrderDetail
}

interface CommissionOrderQuery extends Paging {
  /** Start of the period, as "YYYY/MM/DD 00:00:00". */
  startCreateTime?: string
  /** End of the period, as "YYYY/MM/DD 23:59:59". */
  endCreateTime?: string
  processType?: CommissionOrder['processType']
}

interface QrImgRequest {
  bizType: CodeOf<typeof ShareBizType>
  /** Id or record of the shared thing, as `ShareBizType` describes it. A record is JSON text. */
  bizValue: string
  /** Page that the QR code opens. */
  page: string
  /** Share code, if the thing has already been shared with one. */
  shareCode?: string
}

export const getCommissionAccount = (data: { userId: Id }, options?: RequestOptions) =>
  postRecord<CommissionAccount>('/membra-web/userAccount/getCommissionAccount', data, options).then(
    withDefaults<CommissionAccount>({ isCommission: false }),
  )
/**
 * Returns whether the member is a distributor. Returns `undefined` if the service refuses, which may mean that the
 * member isn't a distributor.
 */
export async function hasCommissionAccount(userId: Id): Promise<boolean | undefined> {
  try {
    const { data } = await getCommissionAccount({ userId }, { isAside: true })
    return !!data.isCommission
  } catch (error) {
    if (!isRefusal(error)) throw error
  }
}
export const applyToBecomeAgent = (data: { userId: Id }) =>
  sendWithRetry(() => getValue('/agent-web/api/agentApi/applyToBecomeAgent', data))
/** Returns the conditions for becoming a distributor, and how far the member meets them. */
export const getPersonalApplyInfo = (data: { userId: Id }) =>
  postRecord<DistributionApplyInfo>('/agent-web/api/agentApi/getPersonalApplyInfo', data).then(withDefaults({}))
export const getLevelInfo = (data: { userId: Id }) =>
  postRecord<DistributionLevel>('/agent-web/agent/levelInfo', data).then(
    withDefaults<DistributionLevel>({ level: 0, type: 0 }),
  )
/** Returns only the name of the distributor's level. */
export const getPersonalLevel = (data: { userId: Id }) =>
  postRecord<{ levelName?: string }>('/agent-web/api/agentApi/levelInfo', data)
/**
 * Returns the products that help a member become a distributor: buying one of them meets the condition
 * `applyConProductOn`.
 */
export const getListApplyProducts = () => getList<DesignatedProduct>('/agent-web/ruleProduct/listApplyProducts')
/**
 * Returns the products that help a distributor reach a level: buying one of them meets the condition
 * `assignedProductOn`.
 */
export const getListLevalProducts = (data: { level: Id; customerType: DistributionLevel['type'] }) =>
  getList<DesignatedProduct>('/agent-web/api/rule/listLevelProducts', data)
export const getListDistributionProduct = (data: ItemPaging & { mpName?: string }) =>
  postRecord<{ listObj?: DistributionProduct[]; total: number }>(
    '/agent-web/api/distributionProductApi/listDistributionProductByParams',
    data,
  )
/** Returns the commission for a product. `flag` says whether the app may show it. */
export const getEstimateProductCommission = (data: { mpId: Id }) =>
  postRecord<ProductCommission & { flag: boolean }>(
    '/agent-web/api/distributionProductApi/estimateProductCommission',
    data,
  )
export const getListCustomerPage = (data: CustomerQuery) =>
  postList<DistributionCustomer>('/agent-web/api/agentApi/listCustomerPage', data)
/** Returns the transactions of the commission account. */
export const getCommissionOrderListNew = (data: CommissionOrderQuery) =>
  getList<CommissionOrder>('/membra-web/frontapi/communitygrouponcommission/commissionOrder/list', data)
// No page uses the next three calls yet.
export const getCommissionOrderList = (data: CommissionOrderQuery) =>
  postList<CommissionOrder>('/agent-web/commissionOrder/list', data)
export const getCommissionOrderDetail = (data: object) =>
  postRecord<CommissionOrderDetail>('/agent-web/commissionOrder/detail', data)
/** Returns the totals of the income from sharing. */
export const countShareCom = () =>
  minRequest.post('/agent-web/makerOrder/countCom', { accountType: incomeAccounts.share })
/**
 * Returns a QR code as the base64 text of a PNG, JPEG, GIF or WebP picture, without the beginning of a data URL. The
 * code opens `page` with a share code as `scene`, which must never expire. For this share code, `share/param/get` has
 * to return the `bizType` and the `bizValue` of this request.
 */
export const getQrImgBase64 = (data: QrImgRequest) => postValue<string>('/api/weixin/getQrImgBase64', data)
