import { isRefusal, noteFailure } from '@/utils/failures'
import { minRequest } from '@/utils/request/min-request'
import { postAgain, sendOnce } from '@/utils/sending'
import { getOwn, getRecord, noteOwn } from './ask'
import { type captainStatus, exitTypes, type selfStationTypes } from './codes/neighbours'
import type { SelfStation } from './station'
import type { CodeOf, Id } from './types'

export interface CaptainInfo {
  /** The record's. */
  id: Id
  captainUserid: Id
  captainName?: string
  captainMobile?: string
  headPicUrl?: string
  selfStationType: CodeOf<typeof selfStationTypes>
  selfStationId?: Id
  status: CodeOf<typeof captainStatus>
  /** Why they were refused. */
  auditRemark?: string | null
  /** 0 when they may not act. */
  isAvailable?: number
  /** 0: the station is closed for now. */
  businessStatus?: number
  /** Asked for and not yet decided. */
  exitingCaptain?: boolean
  exitingSelfStation?: boolean
  /** Orders are open, for which an exit waits. */
  inProgressOrder?: boolean
  selfStation?: (SelfStation & { isAvailable?: number }) | null
}

export interface MineCaptain {
  /** As it holds: `approved` also while a change is reviewed, which `captain/info/get` tells as `applied`. */
  captainInfo?: CaptainInfo
  /** Also true while the application is under review, or was refused. */
  captain: boolean
  exitingCaptain?: boolean
  exitingSelfStation?: boolean
}

export interface CaptainApplication {
  /** Empty in a first application. */
  id: Id
  captainName: string
  selfStationType: CodeOf<typeof selfStationTypes>
  /** Its `id` is the `orgId` that it has in `CaptainInfo`, and missing in a new one. */
  selfStation: (Omit<SelfStation, 'selfStationId'> & { id?: Id }) | null
}

export interface CaptainExit {
  /** The captain's record. */
  id: Id
  type: (typeof exitTypes)[keyof typeof exitTypes]
  /** The station's `orgId`; but its `selfStationId` where an application is withdrawn. A captain has one at most. */
  selfStationId?: Id
}

const ownPart = '/hermes-web/frontapi/mine/captain/get'
/** `id` is the user's. Who was invited by that captain asks, too, and needs only the name and the picture. */
export async function captainInfoGet({ id }: { id: Id }) {
  const url = '/hermes-web/frontapi/communitygrouponcaptain/captain/info/get'
  const { data, ...reply } = await getRecord<CaptainInfo>(url, { id })
  return { ...reply, data: data && { ...data, captainUserid: id, status: data.status ?? 0 } }
}
/** The first application: the member has no record before. */
export const captainInfoAdd = (data: CaptainApplication) =>
  sendOnce({
    name: 'captain application',
    place: 'CommunityGrouponMyApply',
    send: () => minRequest.post('/hermes-web/frontapi/communitygrouponcaptain/captain/info/add', data),
    find: async () => !!(await mineCaptainGet()).data?.captain,
  }).then(noteOwn(ownPart))
export const captainInfoUpdate = (data: CaptainApplication) =>
  postAgain('/hermes-web/frontapi/communitygrouponcaptain/captain/info/update', data, { noFormHasValue: true })
/**
 * Asks for an exit, which waits for the open orders; then the service carries it out. Also withdraws what isn't approved: an
 * application, or of somebody who is a captain already only the change.
 */
export function captainExitingDelete(data: CaptainExit, { captainUserid, status }: CaptainInfo) {
  const note = noteOwn(ownPart)
  /** As far as the server has told: after a lost answer it may be. */
  let isOver = false
  return sendOnce({
    name: `captain exit ${data.type} ${status}`,
    send() {
      isOver = true
      const answer = minRequest.post('/hermes-web/frontapi/communitygrouponcaptain/captain/exiting/delete', data)
      return answer.catch((error) => {
        isOver = !isRefusal(error)
        throw error
      })
    },
    async find() {
      const { data: now } = await captainInfoGet({ id: captainUserid })
      if (data.type === exitTypes.station) return !now?.selfStation || !!now.exitingSelfStation
      return (isOver = !now || !!now.exitingCaptain || now.status !== status)
    },
  }).finally(() => data.type === exitTypes.captain && isOver && note(false))
}
/** Takes back an exit that is still waiting. */
export const captainExitingUpdate = (data: CaptainExit) =>
  postAgain('/hermes-web/frontapi/communitygrouponcaptain/captain/exiting/update', data)
/** Whether the member leads a buying group. */
export const mineCaptainGet = () => getOwn<MineCaptain>(ownPart, noteFailure, ({ captain }) => captain)
