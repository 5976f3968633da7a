import { orNone } from '@/utils/or-none'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getRecord, getValue, postList, postRecord } from './ask'
import type { Amount, Id, Paging } from './types'

export interface RegistrationActivity {
  id?: Id
  name?: string
  typeStr?: string
  banner?: string[]
  video?: { url?: string; imagsrc?: string }
  startApplyTimeStr?: string
  endApplyTimeStr?: string
  startActivityTimeStr?: string
  endActivityTimeStr?: string
  /** 1 not open yet, 2 open, 3 closed. */
  applyStatus: number
  /** 1 to come, 2 running, 3 over. */
  activityStatus: number
  /** Holds markup. */
  description?: string
  contactName?: string
  contactMobile?: string
  /** 0 = as many as like to come. */
  limitNum?: number
  userNum?: number
  /** 1 or nothing = free. */
  payType?: number
  payAmount?: Amount
  /** The shopper's own registration, 0 or nothing without one. */
  userApplyId?: Id
  [field: string]: unknown
}

/** The search names some fields otherwise than the detail does. */
export interface FoundActivity extends RegistrationActivity {
  /** 1 thinking, 2 learning, 3 using, 4 enjoying. */
  type?: number
  bannerUrl?: string[]
  applyUserNum?: number
  /** In ms, as the others. */
  applyTimeStart?: number
  applyTimeEnd?: number
  activityTimeStart?: number
  activityTimeEnd?: number
  /** Set while the shopper's own registration can be changed or cancelled. */
  applyActivityStatus?: number
}

interface RegistrationForm {
  applyUser: string
  applyUserMobile: string
  remark?: string
}

export interface RegistrationApply extends RegistrationForm {
  /** 2 = no longer holds. */
  status: number
  /** The activity, not the registration. */
  applyId: Id
  applyTimeStr?: string
}

export interface ActivitySearch {
  pageNo: number
  pageSize: number
  keyword?: string
  /** The theme, as in what is found. */
  type?: number
  /** Any of these, as with `activityStatus`. */
  applyStatus?: number[]
  activityStatus?: number[]
  /** 1 the hottest first, 3 the newest. */
  sortType?: Id
}

export interface ActivityCheck {
  applyId: Id
  applyActivityStatus?: number
  userApplyId?: Id
}

export const getActivityDetail = (data: { id: Id }) =>
  getRecord<RegistrationActivity>('/api/frontapi/activitydetail/activity/get', data)
export const getActivityCanApply = (data: { id: Id }) =>
  getValue<boolean>('/api/frontapi/activitydetail/can/apply/get', data)
export const searchActivity = (data: ActivitySearch, options?: RequestOptions) =>
  postRecord<{ activityList?: FoundActivity[]; totalNum: number }>('/search/frontapi/activity/list', data, options)
/** Tells the shopper's own state for each activity: `userId` takes the ids of the activities. */
export const activityCheckList = (data: { userId: Id[] }) =>
  postList<ActivityCheck>('/api/frontapi/activitysearch/activity/check/list', data, quietly)

/** Those with a registration that holds: one that was cancelled may keep its id elsewhere. */
const ownActivities = async () => (await getActivityUserList({ page: 1, limit: 100, filters: { status: 1 } })).data

const registration = '/api/frontapi/activityregistration/activity/user/apply/add'
/** With an `id` it changes that registration. There is one at most for each activity. */
export const addActivityRegistration = (data: RegistrationForm & { id?: Id; userId: Id; applyId: Id }) =>
  data.id
    ? postAgain(registration, data, { noFormHasValue: true })
    : sendOnce({
        name: `registration ${data.applyId}`,
        place: 'ActivityList',
        send: () => minRequest.post(registration, data),
        find: async () => (await ownActivities()).some(({ id }) => sameId(id, data.applyId)),
      })
export const cancelActivity = (data: { id: Id }) =>
  sendOnce({
    name: `cancel registration ${data.id}`,
    place: 'ActivityList',
    send: () => minRequest.post('/api/frontapi/activitydetail/activity/cancel/apply/update', data),
    find: async () => !(await ownActivities()).some(({ userApplyId }) => sameId(userApplyId, data.id)),
  })
/** What was told at a registration. One that says nothing more still holds. */
export const getUserActivityInfo = (data: { id: Id }) =>
  getRecord<RegistrationApply>('/api/frontapi/activitydetail/activity/user/get', data).then(orNone({}))
/** The activities that the member has registered for. */
export const getActivityUserList = (
  data: Paging & { filters: { status: number; name?: string; activityStatus?: number } },
) => postList<FoundActivity>('/api/frontapi/activitysearch/activity/user/list', data)
