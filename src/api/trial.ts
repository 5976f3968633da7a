import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import type { Id, PagedReply, Paging } from './types'

export interface TrialInfo {
  /** Copies that are given away. */
  storeLimit: number
  applyNum: number
  now: string | number
  endTime: string | number
}

export interface TrialWinner {
  userMobile: string
  mpName: string
}

export interface TrialApplication {
  id: Id
  mpId: Id
  mpName: string
  mpMainPicture: string
  trialPrice: number
  productSalePrice: number
  publishTime: string
  applyTime: string
  orderCode?: string
  orderStatus?: number
  fullGoodReceiverAddress?: string
  goodReceiverMobile?: string
  goodReceiverName?: string
  reportId?: Id
  /** 0 under review, 1 refused, 2 approved. */
  reportStatus?: number
  userNickname?: string
}

export interface TrialReport {
  id: Id
  mpId: Id
  mpName: string
  mpMainPicture: string
  headPicUrl?: string
  userNickname: string
  reportTime: string
  reportValue: string
  /** JSON text of a list of addresses. */
  picUrls: string
  videoUrl?: string
}

type ReportForm = Pick<TrialReport, 'picUrls' | 'reportValue' | 'videoUrl'>

export const getTrialInfo = (data: { mpId: Id; hermesId: Id }) =>
  minRequest.get<TrialInfo>('/hermes-web/frontapi/trial/hermes/get', data)
/** Who has won a trial. */
export const getTrialLotteryList = (data: Paging) =>
  minRequest.get<TrialWinner[]>('/hermes-web/frontapi/trial/lottery/list', data)
/** `lotteryStatus`: "0" not drawn yet, "1" lost, "2" won, "3" cancelled. */
export const getTrialUserList = (data: Paging & { lotteryStatus: string }): Promise<PagedReply<TrialApplication>> =>
  minRequest.get('/hermes-web/frontapi/trial/user/list', data)
export const getTrialReportList = (data: Paging): Promise<PagedReply<TrialReport>> =>
  minRequest.get('/hermes-web/frontapi/trial/report/list', { activityPlatform, ...data })
export const getTrialReport = (data: { id: Id }) =>
  minRequest.get<TrialReport>('/hermes-web/frontapi/trial/report/get', data)
export const addTrialReport = (data: ReportForm & { trialApplyRecordId: Id }) =>
  minRequest.post<{ containsSensitiveWord: boolean }>('/hermes-web/frontapi/trial/report/add', data)
export const updateTrialReport = (data: ReportForm & { id: Id }) =>
  minRequest.post<{ containsSensitiveWord: boolean }>('/hermes-web/frontapi/trial/report/update', data)

/** 2501 is free, the others cost something. */
export interface TrialType {
  subType: number
  subTypeName: string
}

export interface TrialGoods {
  mpId: Id
  /** Opened instead, where there is one. */
  mpParentId?: Id
  hermesId: Id
  mpName: string
  mpMainPicture: string
  trialPrice: number
  productSalePrice: number
  /** How many have applied. */
  storeSold: number
}

export const getTrialTypeList = () =>
  minRequest.get<TrialType[]>('/hermes-web/frontapi/trial/type/list', { activityPlatform })
export const getTrialMpList = (data: Paging & { subType: number }): Promise<PagedReply<TrialGoods>> =>
  minRequest.get('/hermes-web/frontapi/trial/mp/list', { activityPlatform, ...data })
