import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import type { JsonText } from '@/utils/request/json-text'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './ask'
import type { orderStatus } from './codes/order'
import { type HermesType, trialDraws, trialReportStatuses } from './codes/promotion'
import type { CodeOf, Id, Paging } from './types'

/**
 * Whoever applies for a trial places an order of `businessTypes.trial`, and pays it unless it is free. Once it is drawn, the
 * service sends what was won; the other orders it cancels and pays back.
 */
export interface TrialInfo {
  /** Copies that are given away. */
  storeLimit: number
  /** How many have applied so far. */
  applyNum: number
  now?: string | number
  /** When nobody can apply any more: a time, or the last day. */
  endTime?: string | number
}

export interface TrialWinner {
  userMobile?: string
  mpName?: string
}

export interface TrialApplication {
  id: Id
  mpId: Id
  mpName?: string
  mpMainPicture?: string
  trialPrice?: number
  productSalePrice: number
  /** When it is drawn. */
  publishTime?: string
  applyTime?: string
  /** The order of the application, which brings what was won. From `received` on its report can be written. */
  orderCode?: string
  orderStatus?: CodeOf<typeof orderStatus>
  fullGoodReceiverAddress?: string
  goodReceiverMobile?: string
  goodReceiverName?: string
  reportId?: Id
  reportStatus?: CodeOf<typeof trialReportStatuses>
  userNickname?: string
}

export interface TrialReport {
  id: Id
  mpId: Id
  mpName?: string
  mpMainPicture?: string
  headPicUrl?: string
  userNickname?: string
  reportTime?: string
  reportValue?: string
  picUrls?: JsonText<string[]>
  videoUrl?: string
}

/** Without a film its `videoUrl` is empty. */
type ReportForm = Pick<TrialReport, 'picUrls' | 'reportValue' | 'videoUrl'>

export const getTrialInfo = (data: { mpId: Id; hermesId: Id }) =>
  getRecord<TrialInfo>('/hermes-web/frontapi/trial/hermes/get', data)
/** Who has won a trial. */
export const getTrialLotteryList = (data: Paging) =>
  getList<TrialWinner>('/hermes-web/frontapi/trial/lottery/list', data)
/** The member's own applications. */
export const getTrialUserList = (data: Paging & { lotteryStatus: CodeOf<typeof trialDraws> }) =>
  getList<TrialApplication>('/hermes-web/frontapi/trial/user/list', data)
export const getTrialReportList = (data: Paging) =>
  getList<TrialReport>('/hermes-web/frontapi/trial/report/list', { activityPlatform, ...data })
export const getTrialReport = (data: { id: Id }) =>
  getRecord<TrialReport>('/hermes-web/frontapi/trial/report/get', data)
/** The member's trial with this report, or without one yet. */
const trialWith = async (isMeant: (trial: TrialApplication) => boolean) =>
  (await getTrialUserList({ lotteryStatus: trialDraws.won, page: 1, limit: 100 })).data.find(isMeant)

/** A report with such a word is kept, too: the staff looks at it. */
type ReportAnswer = { containsSensitiveWord: boolean }
/** Which nobody tells of a report whose answer got lost. */
const unchecked: ReportAnswer = { containsSensitiveWord: false }

export const addTrialReport = (data: ReportForm & { trialApplyRecordId: Id }) =>
  sendOnce({
    name: `trial report ${data.trialApplyRecordId}`,
    place: 'HermesMyTrial',
    send: () => postRecord<ReportAnswer>('/hermes-web/frontapi/trial/report/add', data),
    find: async () =>
      !!(await trialWith(({ id }) => sameId(id, data.trialApplyRecordId)))?.reportId && { data: unchecked },
  })
/** Only a refused report can be changed: it is under review again then. */
export const updateTrialReport = (data: ReportForm & { id: Id }) =>
  sendOnce({
    name: `change trial report ${data.id}`,
    place: 'HermesMyTrial',
    send: () => postRecord<ReportAnswer>('/hermes-web/frontapi/trial/report/update', data, { noFormHasValue: true }),
    async find() {
      const trial = await trialWith(({ reportId }) => sameId(reportId, data.id))
      return !!trial && trial.reportStatus !== trialReportStatuses.refused && { data: unchecked }
    },
  })

export interface TrialType {
  /** `freeTrial` or `paidTrial`. */
  subType: CodeOf<typeof HermesType>
  subTypeName?: string
}

export interface TrialGoods {
  mpId: Id
  /** Opened instead, where there is one. */
  mpParentId?: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  /** Nothing: it is free. */
  trialPrice?: number
  productSalePrice: number
  /** How many have applied. */
  storeSold?: number
}

export const getTrialTypeList = () => getList<TrialType>('/hermes-web/frontapi/trial/type/list', { activityPlatform })
export const getTrialMpList = (data: Paging & Pick<TrialType, 'subType'>) =>
  getList<TrialGoods>('/hermes-web/frontapi/trial/mp/list', { activityPlatform, ...data })
