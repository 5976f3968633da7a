import { isRefusal } from '@/utils/failures'
import { orNone } from '@/utils/or-none'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { sendAgain } from '@/utils/sending'
import { getList, getValue, postList, postRecord, postValue } from './ask'
import type { Amount, Id, ItemPaging, Paging } from './types'

export interface CommissionAccount {
  /** The shopper is a distributor. */
  isCommission: boolean
  /** Can be withdrawn. */
  balanceAmount?: Amount
  cumulateAmount?: Amount
  cashedOutAmount?: Amount
  freezenAmount?: Amount
  headPicUrl?: string
  nickname?: string
}

/** What stands between the shopper and becoming a distributor or a maker: each `...On` is a condition in force. */
export interface DistributionApplyInfo {
  /** 0 applied, 1 refused, 2 done, 3 conditions not met, 4 not applied. */
  canApply: number
  applyConRegisterOn?: boolean
  applyConProductOn?: boolean
  historyOrderExist?: boolean
  applyConAmountOn?: boolean
  /** The amount to reach. */
  applyConAmountAccum?: Amount
  historyOrderAmount?: Amount
  makerCanApply?: boolean
  makerBuyOn?: boolean
  makerHistoryOrderExist?: boolean
  makerPayTotalOn?: boolean
  /** The amount to reach. */
  makerPayTotal?: Amount
  makerHistoryOrderAmount?: Amount
  makerMpIds?: Id[]
}

interface InvitedCount {
  /** Elsewhere this name stands for texts: a number that is written as one stays so. */
  value?: number | string
}

export interface DistributionLevel {
  level: number
  /** Other calls take it as `customerType`. */
  type: number
  levelName?: string
  assignedProductOn?: boolean
  buyProduct?: boolean
  amountAccumOn?: boolean
  sumPaidAmount?: Amount
  nextSumPaidAmount?: Amount
  amountSpreadOn?: boolean
  sumPromoteAmount?: Amount
  nextSumPromoteAmount?: Amount
  amountGroupOn?: boolean
  groupAmount?: Amount
  nextGroupAmount?: Amount
  inviteCountOn?: boolean
  totalInviteCount?: Amount
  nextInvitedUserNum?: Amount
  inviteLevelCountOn?: boolean
  /** How many are invited, level by level. */
  inviteLevelCount?: JsonText<({ levelName: string } & InvitedCount)[]>
  /** How many are to be, at the same places. */
  nextInviteLevelCount?: JsonText<InvitedCount[]>
}

export interface DesignatedProduct {
  mpId: Id
  mpName?: string
  mpUrl?: string
}

export interface ProductCommission {
  primarySaleCom: Amount
  /** Set: `primarySaleCom` is yuan for each item. Not set: it is a percentage of the price. */
  comCalcType?: number | boolean
}

export interface DistributionProduct extends DesignatedProduct, ProductCommission {
  parentId?: Id
  attributeList?: { attValue?: string }[]
}

export interface DistributionCustomer {
  userMobile?: string
  customerLevelName?: string
  levelName?: string
  bindTime?: string | number
  agentTime?: string | number
  sumPaidAmount?: Amount
}

interface CustomerQuery extends Paging {
  filters: { type: number | number[]; customerLevel?: number }
  sorts?: { field: string; asc: boolean }[]
}

export interface CommissionOrderDetail {
  /** 1 and 2 invitations, 3 and 4 orders, 5 and 6 upgrades, 9 an order of a store's member. */
  type: number
  typeName?: string
  /** The store's subsidy. */
  appendAmount1?: Amount
  /** The share of the sale. */
  appendAmount2?: Amount
  orderCode?: string
  orderTime?: string | number
  createTime?: string | number
  userMobile?: string
  userLevelName?: string
  ext?: { remarks?: string; nickname?: string; storeName?: string }
  /** `type` 1 frozen, 2 taken back by an after-sale, else can be withdrawn. */
  commissionOrderFlowList?: { amount: Amount; type: number }[]
}

/** One movement of the commission account. */
export interface CommissionOrder {
  processType: number
  processTypeStr?: string
  createTime: string | number
  /** Without a sign: `changeType` 1 adds it, any other takes it away. */
  changeAmount: Amount
  changeType: number
  commissionOrderByOrderCodeDTO?: CommissionOrderDetail
}

interface CommissionOrderQuery extends Paging {
  /** "YYYY/MM/DD 00:00:00" and "YYYY/MM/DD 23:59:59". */
  startCreateTime?: string
  endCreateTime?: string
  processType?: number
}

interface QrImgRequest {
  bizType: number
  /** JSON text. */
  bizValue: string
  /** The mini-program page that the code opens. */
  page: string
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
/** The level's name alone. */
export const getPersonalLevel = (data: { userId: Id }) =>
  postRecord<{ levelName?: string }>('/agent-web/api/agentApi/levelInfo', data, quietly)
/** The products that qualify for the application. */
export const getListApplyProducts = () => getList<DesignatedProduct>('/agent-web/ruleProduct/listApplyProducts')
/** The products that qualify for a level. */
export const getListLevalProducts = (data: { level: Id; customerType: Id }) =>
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
    quietly,
  )
export const getListCustomerPage = (data: CustomerQuery) =>
  postList<DistributionCustomer>('/agent-web/api/agentApi/listCustomerPage', data)
/** What came into the commission account and what left it. */
export const getCommissionOrderListNew = (data: CommissionOrderQuery) =>
  getList<CommissionOrder>('/membra-web/frontapi/communitygrouponcommission/commissionOrder/list', data)
export const getCommissionOrderList = (data: CommissionOrderQuery) =>
  postList<CommissionOrder>('/agent-web/commissionOrder/list', data)
export const getCommissionOrderDetail = (data: object) =>
  postRecord<CommissionOrderDetail>('/agent-web/commissionOrder/detail', data)
/** The totals of the share income. */
export const countShareCom = () => minRequest.post('/agent-web/makerOrder/countCom', { accountType: 9 })
/** A GIF as base64 text, without the head of a data URL. */
export const getQrImgBase64 = (data: QrImgRequest) => postValue<string>('/api/weixin/getQrImgBase64', data, quietly)
