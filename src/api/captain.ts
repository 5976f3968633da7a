import { isRefusal } from '@/utils/failures'
import { minRequest } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { postAgain, sendOnce } from '@/utils/sending'
import { getOwn, getRecord, noteOwn } from './ask'
import type { SelfStation } from './station'
import type { Id } from './types'

export interface CaptainInfo {
  id: Id
  captainUserid: Id
  captainName?: string
  captainMobile?: string
  headPicUrl?: string
  /** 2 with a pickup station of their own, 3 without. */
  selfStationType: number
  selfStationId?: Id
  /** 0 under review, 1 approved, 2 refused. */
  status: number
  auditRemark?: string | null
  /** 0 when they may not act. */
  isAvailable?: number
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

export interface CaptainApplication {
  /** Empty in a first application. */
  id: Id
  captainName: string
  selfStationType: number
  /** Its `id` is the organisation's, and missing in a new one. */
  /** Its `id` is the `orgId` of the station that the captain has. */
  selfStation: (Omit<SelfStation, 'selfStationId'> & { id?: Id }) | null
}

/** Giving up the captain's part (1) or the station alone (2). */
export interface CaptainExit {
  id: Id
  type: 1 | 2
  selfStationId?: Id
}

const ownPart = '/hermes-web/frontapi/mine/captain/get'
/** `id` is the user's. */
export async function captainInfoGet({ id }: { id: Id }) {
  const url = '/hermes-web/frontapi/communitygrouponcaptain/captain/info/get'
  const { data, ...reply } = await getRecord<CaptainInfo>(url, { id }, quietly)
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
/** Also withdraws an application of this captain. An exit waits for the open orders. */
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
      if (data.type === 2) return !now?.selfStation || !!now.exitingSelfStation
      return (isOver = !now || !!now.exitingCaptain || now.status !== status)
    },
  }).finally(() => data.type === 1 && isOver && note(false))
}
/** Takes back an exit that is still waiting. */
export const captainExitingUpdate = (data: CaptainExit) =>
  postAgain('/hermes-web/frontapi/communitygrouponcaptain/captain/exiting/update', data)
/** Whether the member leads a buying group. */
export const mineCaptainGet = () => getOwn<MineCaptain>(ownPart, quietly, ({ captain }) => captain)
