import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import type { JsonText } from '@/utils/request/json-text'
import { sameId } from '@/utils/same-id'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './requests'
import type { orderStatus } from './codes/order'
import { type HermesType, trialResults, trialReportStatuses } from './codes/promotion'
import type { CodeOf, Id, Paging } from './types'

/**
 * A trial, in which members can win a product to test. Members apply with an order of type `businessTypes.trial`. After
 * the draw, the service sends the products to the winners, and cancels and refunds all other orders.
 */
export interface TrialInfo {
  /** Number of pieces that can be won. */
  storeLimit: number
  /** Number of applications so far. */
  applyNum: number
  now?: string | number
  /** Time or day until which members can apply. */
  endTime?: string | number
}

export interface TrialWinner {
  /** Masked mobile number, such as "138****5678". All visitors of the page can read it. */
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
  /** Time of the draw. */
  publishTime?: string
  applyTime?: string
  /** Code of the order with which the member has applied. The product comes with this order if the member wins. */
  orderCode?: string
  /** State of the order. From `received` on, a member who has won can write a report about the trial. */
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

/** Report about a trial. `videoUrl` is empty if there is no video. */
type ReportForm = Pick<TrialReport, 'picUrls' | 'reportValue' | 'videoUrl'>

export const getTrialInfo = (data: { mpId: Id; hermesId: Id }) =>
  getRecord<TrialInfo>('/hermes-web/frontapi/trial/hermes/get', data)
/** Returns the winners of trials. */
export const getTrialLotteryList = (data: Paging) =>
  getList<TrialWinner>('/hermes-web/frontapi/trial/lottery/list', data)
/** Returns the member's own applications for trials. */
export const getTrialUserList = (data: Paging & { lotteryStatus: CodeOf<typeof trialResults> }) =>
  getList<TrialApplication>('/hermes-web/frontapi/trial/user/list', data)
export const getTrialReportList = (data: Paging) =>
  getList<TrialReport>('/hermes-web/frontapi/trial/report/list', { activityPlatform, ...data })
export const getTrialReport = (data: { id: Id }) =>
  loadAfterChanges('trialReport', () => getRecord<TrialReport>('/hermes-web/frontapi/trial/report/get', data))
/** Returns the first trial won by the member for which `matches` is true. */
const findWonTrial = async (matches: (trial: TrialApplication) => boolean) =>
  (await getTrialUserList({ lotteryStatus: trialResults.won, page: 1, limit: 100 })).data.find(matches)

/**
 * Response to a report about a trial. The staff checks each report before it is published. If the report contains a
 * sensitive word, the app tells the member about this check.
 */
type ReportResponse = { containsSensitiveWord: boolean }
/** Response for a report whose real response was lost, so that nobody knows whether it contains a sensitive word. */
const unchecked: ReportResponse = { containsSensitiveWord: false }

export const addTrialReport = (data: ReportForm & { trialApplyRecordId: Id }) =>
  sendOnce({
    name: `trial report ${data.trialApplyRecordId}`,
    resultPage: 'HermesMyTrial',
    content: data,
    record: 'trialReport',
    send: (options) => postRecord<ReportResponse>('/hermes-web/frontapi/trial/report/add', data, options),
    find: async () =>
      !!(await findWonTrial(({ id }) => sameId(id, data.trialApplyRecordId)))?.reportId && { data: unchecked },
  })
/** Changes a report about a trial, which then has to be approved again. Only a refused report can be changed. */
export const updateTrialReport = (data: ReportForm & { id: Id }) =>
  sendOnce({
    name: `change trial report ${data.id}`,
    resultPage: 'HermesMyTrial',
    content: data,
    record: 'trialReport',
    send: (options) =>
      postRecord<ReportResponse>('/hermes-web/frontapi/trial/report/update', data, {
        ...options,
        noFormHasValue: true,
      }),
    async find() {
      const trial = await findWonTrial(({ reportId }) => sameId(reportId, data.id))
      return !!trial && trial.reportStatus !== trialReportStatuses.refused && { data: unchecked }
    },
    earlierMessage: '您上次的试用报告已提交',
  })

export interface TrialType {
  /** Type of the trial: `HermesType.freeTrial` or `HermesType.paidTrial`. */
  subType: CodeOf<typeof HermesType>
  subTypeName?: string
}

export interface TrialGoods {
  mpId: Id
  /**
   * Id of the series (the product with all its variants), if the product is a variant. In this case, the app opens the
   * page of the series.
   */
  mpParentId?: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  /** Price of the trial. May be missing only if the trial is free. */
  trialPrice?: number
  productSalePrice: number
  /** Number of applications for the trial. */
  storeSold?: number
}

export const getTrialTypes = () => getList<TrialType>('/hermes-web/frontapi/trial/type/list', { activityPlatform })
export const getTrialGoods = (data: Paging & Pick<TrialType, 'subType'>) =>
  getList<TrialGoods>('/hermes-web/frontapi/trial/mp/list', { activityPlatform, ...data })
