import { isRefusal, logUnlessRefused } from '@/utils/failures'
import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getOwnRecord, getRecord, rememberOwnRecord } from './requests'
import { type captainStatus, captainExitTypes, type selfStationTypes } from './codes/neighbours'
import type { SelfStation } from './station'
import type { CodeOf, Id } from './types'

/** A captain, or a member who has applied to become one. */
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
  /** Reason why the application was refused. */
  auditRemark?: string | null
  /** 0 if the captain is suspended, and can't lead neighbours' purchases. */
  isAvailable?: number
  /** 0 if the pickup station takes no new orders for now. */
  businessStatus?: number
  /** Whether the captain gives up the role as soon as all open orders are completed. */
  exitingCaptain?: boolean
  /** Whether the captain gives up the pickup station as soon as all open orders are completed. */
  exitingSelfStation?: boolean
  /** Whether there are open orders, which delay `exitingCaptain` and `exitingSelfStation`. */
  inProgressOrder?: boolean
  selfStation?: (SelfStation & { isAvailable?: number }) | null
}

export interface MineCaptain {
  /**
   * The captain's data that are in force. While a change waits for approval, `status` is still `approved` here, but
   * `applied` in the response of `captain/info/get`.
   */
  captainInfo?: CaptainInfo
  /** Whether the member is a captain or has applied to become one, even if the application was refused. */
  captain: boolean
  exitingCaptain?: boolean
  exitingSelfStation?: boolean
}

export interface CaptainApplication {
  /** Id of the captain's record. Empty in a first application. */
  id: Id
  captainName: string
  selfStationType: CodeOf<typeof selfStationTypes>
  /** Pickup station. Its `id` is the `orgId` of the station in `CaptainInfo`. A new station has no `id`. */
  selfStation: (Omit<SelfStation, 'selfStationId'> & { id?: Id }) | null
}

export interface CaptainExit {
  /** Id of the captain's record. */
  id: Id
  type: (typeof captainExitTypes)[keyof typeof captainExitTypes]
  /** `orgId` of the captain's station. To withdraw an application, the station's `selfStationId` instead. */
  selfStationId?: Id
}

const ownCaptainUrl = '/hermes-web/frontapi/mine/captain/get'
const loadOwnCaptain = () => getOwnRecord<MineCaptain>(ownCaptainUrl, logUnlessRefused, ({ captain }) => captain)
async function loadCaptain({ id }: { id: Id }) {
  const url = '/hermes-web/frontapi/communitygrouponcaptain/captain/info/get'
  const { data, ...response } = await getRecord<CaptainInfo>(url, { id })
  return { ...response, data: data && { ...data, captainUserid: id, status: data.status ?? 0 } }
}
/**
 * Returns the captain with this user id. Members who have opened the captain's link send this request, too, and need
 * only the captain's name and picture.
 */
export const captainInfoGet = (data: { id: Id }) => loadAfterChanges('captain', () => loadCaptain(data))
/**
 * Sends a first application to become a captain. After a lost response, it may come again with corrections, which then
 * replace the first version.
 */
export const captainInfoAdd = (data: CaptainApplication) =>
  sendOnce({
    name: 'captain application',
    resultPage: 'CommunityGrouponMyApply',
    content: data,
    record: 'captain',
    send: (options) => minRequest.post('/hermes-web/frontapi/communitygrouponcaptain/captain/info/add', data, options),
    find: async () => !!(await loadOwnCaptain()).data?.captain,
  }).then(rememberOwnRecord(ownCaptainUrl))
export const captainInfoUpdate = (data: CaptainApplication) =>
  postWithRetry('/hermes-web/frontapi/communitygrouponcaptain/captain/info/update', data, {
    record: 'captain',
    noFormHasValue: true,
  })
/**
 * Asks to give up the captain's role or the station. The same request withdraws an application, or a change, that isn't
 * approved yet.
 */
export function captainExitingDelete(data: CaptainExit, { captainUserid, status }: CaptainInfo) {
  const rememberCaptain = rememberOwnRecord(ownCaptainUrl)
  /**
   * Whether the service may have removed the captain's record. False after a refusal, or if `find` still gets the
   * record unchanged.
   */
  let mayBeRemoved = false
  return sendOnce({
    name: `captain exit ${data.type} ${status}`,
    record: 'captain',
    send(options) {
      mayBeRemoved = true
      const url = '/hermes-web/frontapi/communitygrouponcaptain/captain/exiting/delete'
      return minRequest.post(url, data, options).catch((error) => {
        mayBeRemoved = !isRefusal(error)
        throw error
      })
    },
    async find() {
      const { data: now } = await loadCaptain({ id: captainUserid })
      if (data.type === captainExitTypes.station) return !now?.selfStation || !!now.exitingSelfStation
      return (mayBeRemoved = !now || !!now.exitingCaptain || now.status !== status)
    },
  }).finally(() => data.type === captainExitTypes.captain && mayBeRemoved && rememberCaptain(false))
}
/** Cancels the request to give up the role or the station, as long as it still waits for open orders. */
export const captainExitingUpdate = (data: CaptainExit) =>
  postWithRetry('/hermes-web/frontapi/communitygrouponcaptain/captain/exiting/update', data, { record: 'captain' })
/**
 * Returns the member's own data as a captain. If the member is neither a captain nor an applicant, `captain` is false,
 * or there are no data at all.
 */
export const mineCaptainGet = () => loadAfterChanges('captain', loadOwnCaptain)
