import { orNone } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getRecord, getValue, postList, postRecord } from './ask'
import {
  type activityFees,
  type activityOrders,
  type activityStatuses,
  type activityThemes,
  type applyStatuses,
  registrationStatuses,
} from './codes/community'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface RegistrationActivity {
  id: Id
  name: string
  /** Its theme, such as "所学". */
  typeStr?: string
  banner?: string[]
  video?: { url?: string; imagsrc?: string }
  startApplyTimeStr?: string
  endApplyTimeStr?: string
  startActivityTimeStr?: string
  endActivityTimeStr?: string
  /** Without one nobody can register, nor change what they have sent. */
  applyStatus: CodeOf<typeof applyStatuses>
  activityStatus: CodeOf<typeof activityStatuses>
  /** Holds markup. */
  description?: string
  contactName?: string
  contactMobile?: string
  /** 0 = as many as like to come. */
  limitNum?: number
  /** How many have registered. */
  userNum?: number
  /** Nothing = free. */
  payType?: CodeOf<typeof activityFees>
  /** For each who comes. Nothing is paid in the app. */
  payAmount?: Amount
  /** The shopper's own registration, also one that is cancelled; 0 or nothing without one. */
  userApplyId?: Id
  [field: string]: unknown
}

/** The search names some fields otherwise than the detail does: one name of each will do. */
export interface FoundActivity extends RegistrationActivity {
  /** Or `typeStr`. */
  type?: CodeOf<typeof activityThemes>
  /** Or `banner`. */
  bannerUrl?: string[]
  /** Or `userNum`. */
  applyUserNum?: number
  /** In ms, as the others, or `startApplyTimeStr` and its like. */
  applyTimeStart?: number
  applyTimeEnd?: number
  activityTimeStart?: number
  activityTimeEnd?: number
  /** 1 while the shopper's own registration can be changed or cancelled, else 0 or nothing. */
  applyActivityStatus?: number
}

interface RegistrationForm {
  applyUser: string
  applyUserMobile: string
  remark?: string
}

export interface RegistrationApply extends RegistrationForm {
  status: CodeOf<typeof registrationStatuses>
  /** The activity, not the registration. */
  applyId: Id
  applyTimeStr?: string
}

export interface ActivitySearch {
  pageNo: number
  pageSize: number
  keyword?: string
  type?: CodeOf<typeof activityThemes>
  /** Any of these, as with `activityStatus`. */
  applyStatus?: CodeOf<typeof applyStatuses>[]
  activityStatus?: CodeOf<typeof activityStatuses>[]
  sortType?: CodeOf<typeof activityOrders>
}

export interface ActivityCheck {
  /** The activity. */
  applyId: Id
  /** 1 while the registration can be changed or cancelled, else 0 or nothing. */
  applyActivityStatus?: number
  /** The registration. */
  userApplyId?: Id
}

export const getActivityDetail = (data: { id: Id }) =>
  getRecord<RegistrationActivity>('/api/frontapi/activitydetail/activity/get', data)
/** Whether the member may register, or change the registration that they have. */
export const getActivityCanApply = (data: { id: Id }) =>
  getValue<boolean>('/api/frontapi/activitydetail/can/apply/get', data)
export const searchActivity = (data: ActivitySearch) =>
  postRecord<{ activityList?: FoundActivity[]; totalNum: number }>('/search/frontapi/activity/list', data)
/** Tells the shopper's own state for each activity: `userId` takes the ids of the activities. */
export const activityCheckList = (data: { userId: Id[] }) =>
  postList<ActivityCheck>('/api/frontapi/activitysearch/activity/check/list', data)

/** Those with a registration that holds: one that was cancelled may keep its id elsewhere. */
const ownActivities = async () =>
  (await getActivityUserList({ page: 1, limit: 100, filters: { status: registrationStatuses.valid } })).data

const registration = '/api/frontapi/activityregistration/activity/user/apply/add'
/** With an `id` it changes that registration. There is one at most for each activity, beside those that were cancelled. */
export const addActivityRegistration = (data: RegistrationForm & { id?: Id; userId: Id; applyId: Id }) =>
  data.id
    ? postAgain(registration, data, { noFormHasValue: true })
    : sendOnce({
        name: `registration ${data.applyId}`,
        place: 'ActivityList',
        send: () => minRequest.post(registration, data),
        find: async () => (await ownActivities()).some(({ id }) => sameId(id, data.applyId)),
      })
/** `id` is the registration's, here and in the next call. */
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
/** The activities that the member has registered for, with their `userApplyId`. */
export const getActivityUserList = (
  data: Paging & {
    filters: {
      status: CodeOf<typeof registrationStatuses>
      name?: string
      activityStatus?: CodeOf<typeof activityStatuses>
    }
  },
) => postList<FoundActivity>('/api/frontapi/activitysearch/activity/user/list', data)
