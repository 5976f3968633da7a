import { send } from '@/kit/http'
import { nextFrame } from '@/kit/next-task'
import { globalData } from './global-data'
import { joinUrl } from './join-url'
import { minCache } from './min-cache'

const fields =
  'ak gu st os ov ss ip lot lat pp cp pn ev et chn br lan brs dn av kw prs prn pri pvi prp pt pti prm pc bn bni oid otp ' +
  'sp pm store_id if_in_store fs live_id page_id x y module_type module_id module_content_id task_code is_ab_test page_code'

/** Fields that every report contains, with their default values. Some reports have more. */
export const trackObject: Record<string, string> = Object.fromEntries(
  fields.split(' ').map((field) => [field, field === 'ev' ? 'load_page' : '']),
)

export type TrackEvent = Record<string, unknown>

/** Reports what the shopper has done. Nothing waits for the report, and its failure has no effect. */
export function userBehaviorTrackAjax(event: TrackEvent): void {
  const { settings, apiBaseUrl, systemInfo, locationUrl } = globalData
  if (!settings.FNS.USER_BEHAVIOR_TRACK) return
  // Leaves out the login's token. With it, readers of the reports could act as the member.
  const { ut: _, ...reported } = event
  const position = minCache.get('position')
  const data = {
    ...trackObject,
    ...reported,
    ...(event.x ? { ev: 'click_page' } : {}),
    cp: locationUrl.locationUrlTo,
    pp: locationUrl.locationUrlFrom,
    pn: locationUrl.routerName,
    gu: systemInfo.deviceId,
    ov: systemInfo.system,
    ss: `${systemInfo.screenWidth}*${systemInfo.screenHeight}`,
    brs: `${systemInfo.windowWidth}*${systemInfo.windowHeight}`,
    os: systemInfo.platform,
    st: systemInfo.platform,
    lan: systemInfo.language,
    ...(position && { province_code: position.provinceCode, province_name: position.provinceName }),
  }
  const url = joinUrl(apiBaseUrl, 'api/data-bus/userBehavior/track.do')
  const sendReport = () => send({ url, method: 'POST', data, form: true, isAnonymous: true }).catch(() => {})
  // After a tap, the report waits until the phone has shown the tap's effect.
  void (event.x ? nextFrame().then(sendReport) : sendReport())
}
