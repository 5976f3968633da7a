/*
 * Answers the calls with which members apply as captains, change their data, leave and look at
 * captains. Applications and changes share one handler, which checks the whole request before it
 * hands the data to the sandbox's world; exits and their cancellation share another. A captain may
 * have an approved version and a newer one that waits for a decision, so the reading calls must
 * choose: captains see their newest data under "info/get", while the "mine" call and other members
 * get approved data.
 */
import type { CaptainApplication, CaptainExit, CaptainInfo, MineCaptain } from '@/api/captain'
import { captainExitTypes, selfStationTypes } from '@/api/codes/neighbours'
import { isName } from '@/utils/validators'
import { refuseExpiredLogin, needsLogin, defineAlternatives, refuse, defineServices, type MemberCall } from '../service'
import { isPublicUpload } from '../uploads'
import {
  applyAsCaptain,
  captainByMemberId,
  captainStatus,
  hasOpenOrders,
  approvedVersionOf,
  workingStationOf,
  isActiveCaptain,
  cancelChangeOrLeave,
  memberById,
  stationOrgIdOf,
  placeOfDistrict,
  regionByCode,
  unclosedStationOf,
  type Captain,
} from '../world'
import { stationAddressFields } from './station'

/**
 * Describes the version that the caller passes in, so the choice between approved and waiting data
 * lies with the caller. The station's type, id and address all follow from the same unclosed
 * station and therefore agree. Its isAvailable is different: it is looked up by member and doesn't
 * depend on the version passed.
 */
function captainInfoOf(captain: Captain): CaptainInfo {
  const { mobile, headPicUrl } = memberById(captain.memberId)!
  const station = unclosedStationOf(captain)
  return {
    id: captain.id,
    captainUserid: captain.memberId,
    captainName: captain.name,
    captainMobile: mobile,
    headPicUrl,
    selfStationType: station ? selfStationTypes.own : selfStationTypes.none,
    selfStationId: station?.id,
    status: captain.status,
    auditRemark: captain.remark ?? null,
    isAvailable: captain.status === captainStatus.suspended ? 0 : 1,
    businessStatus: captain.isLeaving || captain.isClosing ? 0 : 1,
    exitingCaptain: !!captain.isLeaving,
    exitingSelfStation: !!captain.isClosing,
    inProgressOrder: hasOpenOrders(captain),
    selfStation: station
      ? {
          ...stationAddressFields(station),
          orgId: stationOrgIdOf(station),
          isAvailable: workingStationOf(captain.memberId) ? 1 : 0,
        }
      : null,
  }
}

/**
 * Takes the name from the approved version, so that a new name stays private until it is accepted.
 * The picture belongs to the member and is the same in both versions.
 */
const publicCaptainFields = (captain: Captain) => ({
  captainName: approvedVersionOf(captain).name,
  headPicUrl: captainInfoOf(captain).headPicUrl,
})

/**
 * Returns undefined for a captain without an own station and otherwise throws at the first field
 * that fails, so the order of the checks decides which message the shopper sees.
 */
function readStation({ selfStationType, selfStation }: CaptainApplication, { origin, member }: MemberCall) {
  if (Number(selfStationType) === selfStationTypes.none) return undefined
  // The logo in use is accepted again without a new upload, and a request that leaves the logo out
  // keeps it.
  const currentLogo = captainByMemberId(member.id)?.station?.logo
  const { orgName, detailAddress, regionCode, lat, lng, logo = currentLogo ?? '' } = selfStation ?? {}
  const district = regionByCode(regionCode)
  if (!isName(orgName)) throw refuse('自提点格式不正确')
  // Level 3 is a district. A city or province, or a code that isn't found, is refused.
  if (district?.level !== 3) throw refuse('请选择自提点地址')
  // The limit applies to the text as sent, spaces included: 100 characters pass and 101 don't.
  if (!detailAddress?.trim() || detailAddress.length > 100) throw refuse('请填写详细地址')
  // Number gives NaN for a missing value and 0 for an empty one, and both are refused. A
  // coordinate of exactly 0 is refused as well.
  if (!Number(lat) || !Number(lng)) throw refuse('请在地图上选择自提点位置')
  if (logo && logo !== currentLogo && !isPublicUpload(logo, origin)) throw refuse('图片还未上传成功，请重试')
  const [latitude, longitude] = [Number(lat), Number(lng)]
  return { name: orgName!, logo, place: placeOfDistrict(district), street: detailAddress, latitude, longitude }
}

/**
 * Saves an application to become a captain, or a captain's change of name or station. If the app repeats a first
 * application after a lost response, the two count as one.
 */
const saveApplication = needsLogin((call) => {
  const { member } = call
  const application = call.body as CaptainApplication
  const captain = captainByMemberId(member.id)
  // An id must be that of the member's own captain. Number lets the app send it as text.
  if (application.id && captain?.id !== Number(application.id)) throw refuse('申请不存在或已取消')
  // A first application may be repeated while it is undecided or after a refusal, but not in any
  // other status.
  if (
    !application.id &&
    captain &&
    captain.status !== captainStatus.applied &&
    captain.status !== captainStatus.refused
  )
    throw refuse('您已经是团长了')
  // Changes wait until the exit is cancelled or complete, whether it concerns the role or just the
  // station.
  if (captain?.isLeaving || captain?.isClosing) throw refuse('清退中，暂不能修改信息')
  if (!isName(application.captainName)) throw refuse('姓名格式不正确')
  // readStation runs before applyAsCaptain is called, so a refused station leaves nothing saved.
  applyAsCaptain(member.id, application.captainName, readStation(application, call))
})

/**
 * Makes the handler for asking for an exit (true) or for cancelling it (false). The type in the
 * body decides whether the role or the station is meant; any type other than the captain's counts
 * as the station.
 */
const makeExitHandler = (isRequested: boolean) =>
  needsLogin(({ member, body }) => {
    const { id, type } = body as CaptainExit
    const captain = captainByMemberId(member.id)
    // A completed exit leaves no captain to find, so a late cancellation ends here with its own
    // message.
    if (captain?.id !== Number(id)) throw refuse(isRequested ? '申请不存在或已取消' : '清退已完成，无法取消')
    // Asking goes through cancelChangeOrLeave, because an outstanding change is withdrawn first.
    // Cancelling just clears the mark, and has no effect if none was set.
    if (Number(type) === captainExitTypes.captain && isRequested) cancelChangeOrLeave(captain)
    else if (Number(type) === captainExitTypes.captain) captain.isLeaving = false
    else if (unclosedStationOf(captain)) captain.isClosing = isRequested
    else throw refuse(isRequested ? '您没有自带自提点' : '清退已完成，无法取消')
  })

/**
 * These functions change the data of a response in place, so they must allow for missing data, as
 * guests get none.
 */
export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/mine/captain/get'({ data }) {
    // Keeps nothing but the id and status, and turns a status of 0 into undefined.
    if (data?.captainInfo) data.captainInfo = { id: data.captainInfo.id, status: data.captainInfo.status || undefined }
  },
  'GET /hermes-web/frontapi/communitygrouponcaptain/captain/info/get'({ data }) {
    if (!data) return
    for (const name of ['captainMobile', 'captainUserid', 'selfStationType']) delete data[name]
    // A value of 1 is dropped and 0 stays, so a missing isAvailable doesn't mean that the captain
    // is suspended.
    if (data.isAvailable) delete data.isAvailable
    if (!data.status) delete data.status
  },
})

export default defineServices({
  'GET /hermes-web/frontapi/communitygrouponcaptain/captain/info/get': refuseExpiredLogin(({ member, query }) => {
    // The id in the query is the member's, not the captain's. Without a login, nothing is looked
    // up.
    const captain = member && captainByMemberId(query.id)
    // Captains get their own full data, including a change that waits for a decision. For a guest
    // both sides are undefined, and the result is undefined too.
    if (captain?.memberId === member?.id) return captain && captainInfoOf(captain)
    return captain && isActiveCaptain(captain.memberId) ? publicCaptainFields(captain) : undefined
  }),
  'POST /hermes-web/frontapi/communitygrouponcaptain/captain/info/add': saveApplication,
  'POST /hermes-web/frontapi/communitygrouponcaptain/captain/info/update': saveApplication,
  'POST /hermes-web/frontapi/communitygrouponcaptain/captain/exiting/delete': makeExitHandler(true),
  'POST /hermes-web/frontapi/communitygrouponcaptain/captain/exiting/update': makeExitHandler(false),

  'GET /hermes-web/frontapi/mine/captain/get': ({ member }): MineCaptain | undefined => {
    // A guest gets an empty answer, not a refusal.
    if (!member) return undefined
    const captain = captainByMemberId(member.id)
    const captainInfo = captain && captainInfoOf(approvedVersionOf(captain))
    const { exitingCaptain = false, exitingSelfStation = false } = captainInfo ?? {}
    // The captain field is true as soon as an application exists, even a refused one; the status
    // in captainInfo tells them apart.
    return { captainInfo, captain: !!captain, exitingCaptain, exitingSelfStation }
  },
})
