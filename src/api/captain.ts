import { minRequest } from '@/utils/request/min-request'
import type { SelfStation } from './station'
import type { Id } from './types'

export interface CaptainInfo {
  id: Id
  captainUserid: Id
  captainName: string
  captainMobile: string
  headPicUrl?: string
  /** 2 with a pickup station of their own, 3 without. */
  selfStationType: number
  selfStationId?: Id
  /** 0 under review, 1 approved, 2 refused. */
  status: number
  auditRemark?: string | null
  isAvailable: number
  businessStatus?: number
  /** Asked for and not yet decided. */
  exitingCaptain?: boolean
  exitingSelfStation?: boolean
  inProgressOrder?: boolean
  selfStation?: (SelfStation & { isAvailable?: number }) | null
}

export interface MineCaptain {
  captainInfo?: CaptainInfo
  /** Also true while the application is under review, or was refused. */
  captain: boolean
  exitingCaptain?: boolean
  exitingSelfStation?: boolean
}

/** `id` is the user's. */
export const captainInfoGet = (data: { id?: Id } = {}) =>
  minRequest.get<CaptainInfo | null>('/hermes-web/frontapi/communitygrouponcaptain/captain/info/get', data)
/** Whether the member leads a buying group. */
export const mineCaptainGet = () => minRequest.get<MineCaptain>('/hermes-web/frontapi/mine/captain/get')
