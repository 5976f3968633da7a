import {
  activityFees,
  activitySorts,
  activityStatuses,
  registrationPeriodStatuses,
  registrationStatuses,
} from '@/api/codes/community'
import type { ActivityCheck, FoundActivity, RegistrationActivity, RegistrationApply } from '@/api/activity-registration'
import { maskMobile } from '../identity'
import { restoreMaskedNumber } from './masked-fields'
import { searchWordsOf } from './search/find'
import {
  toList,
  needsLogin,
  defineAlternatives,
  pageResponse,
  paginate,
  refuse,
  defineServices,
  type MemberCall,
} from '../service'
import { activities, activityRegistrations, nextId, now, timeText, type Activity, type Member } from '../world'

/**
 * Returns whether a period has yet to begin, has begun or is over. Used for the activity itself and for its
 * registration, whose statuses have the same numbers.
 */
function periodStatusOf([start, end]: [number, number]) {
  if (now() < start) return activityStatuses.toCome
  return now() < end ? activityStatuses.running : activityStatuses.over
}
const attendeeCountOf = ({ id, guests }: Activity) =>
  guests + activityRegistrations.filter(({ activityId, isCancelled }) => activityId === id && !isCancelled).length

function activityRow(activity: Activity): FoundActivity {
  const { id, name, type, picture, price, registration, period } = activity
  return {
    id,
    name,
    type,
    bannerUrl: [picture],
    applyStatus: periodStatusOf(registration) % 3, // search results use 0 for a closed registration
    activityStatus: periodStatusOf(period),
    applyUserNum: attendeeCountOf(activity),
    payType: price ? activityFees.paid : undefined, // missing if the activity is free of charge
    payAmount: price,
    applyTimeStart: registration[0],
    applyTimeEnd: registration[1],
    activityTimeStart: period[0],
    activityTimeEnd: period[1],
  }
}

const typeNames = ['', '所思', '所学', '所用', '所乐']

function existingActivity(id: unknown) {
  const activity = activities.find((activity) => activity.id === Number(id))
  if (!activity) throw refuse('活动不存在或已下架')
  return activity
}

/** Returns the member's latest registration for an activity, even if it was cancelled. */
const latestRegistrationOf = (activity: Activity, member?: Member) =>
  activityRegistrations.findLast(({ activityId, memberId }) => activityId === activity.id && memberId === member?.id)

/** Returns the details of an activity. Some fields have other names than in the search results. */
function activityDetailOf(activity: Activity, member?: Member): RegistrationActivity {
  const { registration, period, type, picture, description, limit } = activity
  return {
    ...activityRow(activity),
    typeStr: typeNames[type],
    banner: [picture],
    applyStatus: periodStatusOf(registration),
    startApplyTimeStr: timeText(registration[0]),
    endApplyTimeStr: timeText(registration[1]),
    startActivityTimeStr: timeText(period[0]),
    endActivityTimeStr: timeText(period[1]),
    userNum: attendeeCountOf(activity),
    limitNum: limit,
    description,
    contactName: '活动小助手',
    contactMobile: '400-820-0000',
    userApplyId: latestRegistrationOf(activity, member)?.id ?? 0,
  }
}

const ownRegistration = ({ body, query, member }: MemberCall) => {
  const id = Number(body?.id ?? query.id)
  const found = activityRegistrations.find((row) => row.id === id && row.memberId === member.id)
  if (!found) throw refuse('报名不存在')
  return found
}
const ownValidRegistration = (call: MemberCall) => {
  const found = ownRegistration(call)
  if (found.isCancelled) throw refuse('报名已取消')
  return found
}

function registerForActivity(call: MemberCall) {
  const { body, member } = call
  const activity = existingActivity(body.applyId)
  if (periodStatusOf(activity.registration) !== registrationPeriodStatuses.open) throw refuse('不在报名时间内')
  const latest = body.id ? ownValidRegistration(call) : latestRegistrationOf(activity, member)
  const existing = latest?.isCancelled ? undefined : latest
  const name = String(body.applyUser ?? '').trim()
  const mobile = restoreMaskedNumber(body.applyUserMobile, existing && (existing.mobile ?? member.mobile))
  if (!name || !/^1[3-9]\d{9}$/.test(mobile)) throw refuse('请填写姓名和手机号')
  const form = { name, mobile, remark: String(body.remark ?? existing?.remark ?? '').slice(0, 50) }
  if (existing) return void Object.assign(existing, form)
  if (activity.limit && attendeeCountOf(activity) >= activity.limit) throw refuse('报名人数已达上限')
  const id = nextId(activityRegistrations)
  activityRegistrations.push({ id, activityId: activity.id, memberId: member.id, appliedAt: now(), ...form })
}

export const alternatives = defineAlternatives({
  // A real service may leave out `endApplyTimeStr` while registration is open, since registration may never close.
  'GET /api/frontapi/activitydetail/activity/get': ({ data }) => {
    if (data.applyStatus === registrationPeriodStatuses.open) delete data.endApplyTimeStr
  },
  // A real service may add the registration's `id` to the rows. The app must not take it for the id of the activity.
  'POST /api/frontapi/activitysearch/activity/check/list': ({ data }) => {
    for (const row of data) row.id = row.userApplyId
  },
  // A real service may send a `total` of 0 whatever the number of activities.
  'POST /api/frontapi/activitysearch/activity/user/list': (response) => void (response.total = 0),
})

export default defineServices({
  'POST /search/frontapi/activity/list': ({ body }) => {
    const words = searchWordsOf(body.keyword)
    const matchesFilter = (wanted: unknown, value: unknown) =>
      !toList(wanted).length || toList(wanted).includes(String(value))
    const found = activities
      .filter(({ name }) => words.every((word) => name.toLowerCase().includes(word)))
      .toSorted((a, b) =>
        Number(body.sortType) === activitySorts.newest
          ? b.registration[0] - a.registration[0]
          : attendeeCountOf(b) - attendeeCountOf(a),
      )
      .map(activityRow)
      .filter(
        (row) =>
          matchesFilter(body.type, row.type) &&
          matchesFilter(body.applyStatus, row.applyStatus) &&
          matchesFilter(body.activityStatus, row.activityStatus),
      )
    const { rows, total } = paginate(found, body)
    return { activityList: rows, totalNum: total }
  },

  // Returns for each of these activities whether the member is registered. Despite its name, `userId` holds the ids of
  // the activities.
  'POST /api/frontapi/activitysearch/activity/check/list': ({ body, member }): ActivityCheck[] =>
    activities
      .filter(({ id }) => toList(body.userId).includes(String(id)))
      .map((activity) => {
        const own = latestRegistrationOf(activity, member)
        return {
          applyId: activity.id,
          userApplyId: own?.id ?? 0,
          applyActivityStatus: Number(!!own && !own.isCancelled),
        }
      }),

  'GET /api/frontapi/activitydetail/activity/get': ({ query, member }) =>
    activityDetailOf(existingActivity(query.id), member),
  // Whether registration is open. Members who have registered get `true`, too, since they can still change their
  // registration.
  'GET /api/frontapi/activitydetail/can/apply/get': needsLogin(
    ({ query }) => periodStatusOf(existingActivity(query.id).registration) === registrationPeriodStatuses.open,
  ),
  'GET /api/frontapi/activitydetail/activity/user/get': needsLogin((call): RegistrationApply => {
    const { name, mobile, remark, activityId, appliedAt, isCancelled } = ownRegistration(call)
    return {
      status: isCancelled ? registrationStatuses.cancelled : registrationStatuses.valid,
      applyId: activityId,
      applyUser: name ?? call.member.nickname,
      applyUserMobile: maskMobile(mobile ?? call.member.mobile),
      applyTimeStr: timeText(appliedAt),
      remark,
    }
  }),
  'POST /api/frontapi/activityregistration/activity/user/apply/add': needsLogin(registerForActivity),
  'POST /api/frontapi/activitysearch/activity/user/list': needsLogin(({ body, member }) => {
    const { name = '', activityStatus } = body.filters ?? {}
    const own = activityRegistrations
      .filter(({ memberId, isCancelled }) => memberId === member.id && !isCancelled)
      .map(({ activityId }) => existingActivity(activityId))
      .filter((activity) => activity.name.includes(String(name).trim()))
      .filter(({ period }) => !Number(activityStatus) || periodStatusOf(period) === Number(activityStatus))
    return pageResponse(
      own.toReversed().map((activity) => activityDetailOf(activity, member)),
      body,
    )
  }),
  'POST /api/frontapi/activitydetail/activity/cancel/apply/update': needsLogin((call) => {
    ownValidRegistration(call).isCancelled = true
  }),
})
