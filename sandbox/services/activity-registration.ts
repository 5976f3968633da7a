import type { ActivityCheck, FoundActivity } from '@/api/activity-registration'
import { wordsOf } from '../search/find'
import { listOf, needsLogin, pageOf, refuse, services } from '../service'
import { activities, activityRegistrations, dropRows, now, type Activity } from '../world'

/** 1 to come, 2 running, 3 over. */
const stateOf = ([start, end]: [number, number]) => (now() < start ? 1 : now() < end ? 2 : 3)
const guestsOf = ({ id, guests }: Activity) =>
  guests + activityRegistrations.filter(({ activityId }) => activityId === id).length

function rowOf(activity: Activity): FoundActivity {
  const { id, name, type, picture, price, registration, period } = activity
  return {
    id,
    name,
    type,
    bannerUrl: [picture],
    applyStatus: stateOf(registration) % 3, // closed is 0
    activityStatus: stateOf(period),
    applyUserNum: guestsOf(activity),
    payType: price ? 2 : 1,
    payAmount: price,
    applyTimeStart: registration[0],
    applyTimeEnd: registration[1],
    activityTimeStart: period[0],
    activityTimeEnd: period[1],
  }
}

export default services({
  'POST /search/frontapi/activity/list': ({ body }) => {
    const words = wordsOf(body.keyword)
    const isAsked = (wanted: unknown, value: unknown) =>
      !listOf(wanted).length || listOf(wanted).includes(String(value))
    const found = activities
      .filter(({ name }) => words.every((word) => name.toLowerCase().includes(word)))
      .toSorted((a, b) =>
        Number(body.sortType) === 3 ? b.registration[0] - a.registration[0] : guestsOf(b) - guestsOf(a),
      )
      .map(rowOf)
      .filter(
        (row) =>
          isAsked(body.type, row.type) &&
          isAsked(body.applyStatus, row.applyStatus) &&
          isAsked(body.activityStatus, row.activityStatus),
      )
    const { rows, total } = pageOf(found, body)
    return { activityList: rows, totalNum: total }
  },

  'POST /api/frontapi/activitysearch/activity/check/list': ({ body, member }): ActivityCheck[] => {
    const asked = listOf(body.userId).map(Number)
    return activityRegistrations
      .filter(({ memberId, activityId }) => memberId === member?.id && asked.includes(activityId))
      .map(({ id, activityId }) => ({ applyId: activityId, userApplyId: id, applyActivityStatus: 1 }))
  },

  'POST /api/frontapi/activitydetail/activity/cancel/apply/update': needsLogin(({ body, member }) => {
    const isMeant = (row: { id: number; memberId: number }) => row.id === Number(body.id) && row.memberId === member.id
    if (!activityRegistrations.some(isMeant)) throw refuse('报名已取消')
    dropRows(activityRegistrations, isMeant)
  }),
})
