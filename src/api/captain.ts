import { isRefusal, logUnlessRefused } from '@/utils/failures'
import { minRequest } from '@/utils/request/min-request'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getOwnRecord, getRecord, rememberOwnRecord } from './requests'
import { type captainStatus, captainExitTypes, type selfStationTypes } from './codes/neighbours'
import type { SelfStation } from './station'
import type { CodeOf, Id } from './types'

/**
 * A captain, or a member who has applied to become one. Captains lead neighbours' purchases, and may run a pickup
 * station for them.
 */
export interface CaptainInfo {
  /** Id of the captain's record, not of the user. */
  id: Id
  captainUserid: Id
  captainName?: string
  captainMobile?: string
  headPicUrl?: string
  selfStationType: CodeOf<typeof selfStationTypes>
  selfStationId?: Id
  status: CodeOf<typeof captainStatus>
  /** Reason for which the application was refused. */
  auditRemark?: string | null
  /** 0: the captain is suspended, and can't lead neighbours' purchases. */
  isAvailable?: number
  /** 0: the pickup station takes no new orders for now. */
  businessStatus?: number
  /** Whether the captain has asked to give up the role, and still has open orders. */
  exitingCaptain?: boolean
  /** Whether the captain has asked to give up the pickup station, and still has open orders. */
  exitingSelfStation?: boolean
  /**
   * Whether there are open orders. A captain who gives up the role or the station keeps it until these are completed.
   */
  inProgressOrder?: boolean
  selfStation?: (SelfStation & { isAvailable?: number }) | null
}

export interface MineCaptain {
  /**
   * The captain's data in force. While a change is under review, `status` is still `approved` here, but `applied` in
   * `captain/info/get`.
   */
  captainInfo?: CaptainInfo
  /** Whether the member is a captain or has applied. Stays true if the application was refused. */
  captain: boolean
  exitingCaptain?: boolean
  exitingSelfStation?: boolean
}

export interface CaptainApplication {
  /** Id of the captain's record. Empty in a first application. */
  id: Id
  captainName: string
  selfStationType: CodeOf<typeof selfStationTypes>
  /** Pickup station. Its `id` is the `orgId` of the station in `CaptainInfo`, and missing for a new station. */
  selfStation: (Omit<SelfStation, 'selfStationId'> & { id?: Id }) | null
}

export interface CaptainExit {
  /** Id of the captain's record. */
  id: Id
  type: (typeof captainExitTypes)[keyof typeof captainExitTypes]
  /** Id of the captain's station: its `orgId`. Exception: its `selfStationId`, if an application is withdrawn. */
  selfStationId?: Id
}

const ownCaptainUrl = '/hermes-web/frontapi/mine/captain/get'
/**
 * Returns a captain's record. `id` is the captain's user id. Members who have opened a captain's link call this, too,
 * and need only name and picture.
 */
export async function captainInfoGet({ id }: { id: Id }) {
  const url = '/hermes-web/frontapi/communitygrouponcaptain/captain/info/get'
  const { data, ...response } = await getRecord<CaptainInfo>(url, { id })
  return { ...response, data: data && { ...data, captainUserid: id, status: data.status ?? 0 } }
}
/** Sends a first application, for members without a captain's record. */
export const captainInfoAdd = (data: CaptainApplication) =>
  sendOnce({
    name: 'captain application',
    resultPage: 'CommunityGrouponMyApply',
    send: () => minRequest.post('/hermes-web/frontapi/communitygrouponcaptain/captain/info/add', data),
    find: async () => !!(await mineCaptainGet()).data?.captain,
  }).then(rememberOwnRecord(ownCaptainUrl))
export const captainInfoUpdate = (data: CaptainApplication) =>
  postWithRetry('/hermes-web/frontapi/communitygrouponcaptain/captain/info/update', data, { noFormHasValue: true })
/**
 * Asks to give up the captain's role or the station. The service does so once all open orders are completed.
 * Also withdraws an application that isn't approved yet. If the member is a captain already, only the change under
 * review is withdrawn.
 */
export function captainExitingDelete(data: CaptainExit, { captainUserid, status }: CaptainInfo) {
  const rememberCaptain = rememberOwnRecord(ownCaptainUrl)
  /**
   * Whether the service may have removed the captain's record. This isn't so after a refusal, or if `find` still gets
   * the record unchanged.
   */
  let mayBeRemoved = false
  return sendOnce({
    name: `captain exit ${data.type} ${status}`,
    send() {
      mayBeRemoved = true
      const response = minRequest.post('/hermes-web/frontapi/communitygrouponcaptain/captain/exiting/delete', data)
      return response.catch((error) => {
        mayBeRemoved = !isRefusal(error)
        throw error
      })
    },
    async find() {
      const { data: now } = await captainInfoGet({ id: captainUserid })
      if (data.type === captainExitTypes.station) return !now?.selfStation || !!now.exitingSelfStation
      return (mayBeRemoved = !now || !!now.exitingCaptain || now.status !== status)
    },
  }).finally(() => data.type === captainExitTypes.captain && mayBeRemoved && rememberCaptain(false))
}
/** Cancels the request to give up the role or the station, while it is waiting for open orders. */
export const captainExitingUpdate = (data: CaptainExit) =>
  postWithRetry('/hermes-web/frontapi/communitygrouponcaptain/captain/exiting/update', data)
/**
 * Returns the member's own data as a captain. If the member is neither a captain nor an applicant, `captain` is false,
 * or there are no data at all.
 */
export const mineCaptainGet = () => getOwnRecord<MineCaptain>(ownCaptainUrl, logUnlessRefused, ({ captain }) => captain)
