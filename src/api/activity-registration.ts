import { withDefaults } from '@/utils/with-defaults'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getRecord, getValue, postList, postRecord } from './requests'
import {
  type activityFees,
  type activitySorts,
  type activityStatuses,
  type activityThemes,
  type registrationPeriodStatuses,
  registrationStatuses,
} from './codes/community'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface RegistrationActivity {
  id: Id
  name: string
  /** Name of the activity's theme, such as "所学". */
  typeStr?: string
  banner?: string[]
  video?: { url?: string; imagsrc?: string }
  startApplyTimeStr?: string
  endApplyTimeStr?: string
  startActivityTimeStr?: string
  endActivityTimeStr?: string
  /**
   * Whether the registration has yet to open, is open or is closed. If missing, nobody can register or change a
   * registration.
   */
  applyStatus: CodeOf<typeof registrationPeriodStatuses>
  activityStatus: CodeOf<typeof activityStatuses>
  /** Description of the activity, as HTML. */
  description?: string
  contactName?: string
  contactMobile?: string
  /** Largest number of participants. 0 means no limit. */
  limitNum?: number
  /** Number of people who have registered. */
  userNum?: number
  /** Whether the activity costs something. If missing, the activity is free. */
  payType?: CodeOf<typeof activityFees>
  /** Price per participant. The app only shows the price, and takes no payment. */
  payAmount?: Amount
  /**
   * Id of the shopper's own registration, even if it was cancelled. 0 or missing if the shopper has never registered.
   * Search results needn't contain this id, since the app takes it from `activityCheckList`.
   */
  userApplyId?: Id
  [field: string]: unknown
}

/**
 * An activity in search results. The service may use the names of `RegistrationActivity` for its fields, or the names
 * below.
 */
export interface FoundActivity extends RegistrationActivity {
  /** Theme of the activity, if `typeStr` is missing. */
  type?: CodeOf<typeof activityThemes>
  /** Pictures of the activity, if `banner` is missing. */
  bannerUrl?: string[]
  /** Number of people who have registered, if `userNum` is missing. */
  applyUserNum?: number
  /** Start of the registration, in ms, if `startApplyTimeStr` is missing. */
  applyTimeStart?: number
  /** End of the registration, in ms, if `endApplyTimeStr` is missing. */
  applyTimeEnd?: number
  /** Start of the activity, in ms, if `startActivityTimeStr` is missing. */
  activityTimeStart?: number
  /** End of the activity, in ms, if `endActivityTimeStr` is missing. */
  activityTimeEnd?: number
  /**
   * 1 if the shopper has a registration that isn't cancelled. Search results needn't contain this field, since the app
   * takes it from `activityCheckList`.
   */
  applyActivityStatus?: number
}

interface RegistrationForm {
  applyUser: string
  applyUserMobile: string
  remark?: string
}

export interface RegistrationApply extends RegistrationForm {
  status: CodeOf<typeof registrationStatuses>
  /** Id of the activity, not of the registration. */
  applyId: Id
  applyTimeStr?: string
}

export interface ActivitySearch {
  pageNo: number
  pageSize: number
  keyword?: string
  type?: CodeOf<typeof activityThemes>
  /** Finds only activities with one of these registration states. */
  applyStatus?: CodeOf<typeof registrationPeriodStatuses>[]
  /** Finds only activities with one of these states. */
  activityStatus?: CodeOf<typeof activityStatuses>[]
  sortType?: CodeOf<typeof activitySorts>
}

export interface ActivityCheck {
  /** Id of the activity. */
  applyId: Id
  /**
   * 1 if the shopper has a registration that isn't cancelled. The app then offers to change or cancel the registration.
   * 0 or missing if there is none.
   */
  applyActivityStatus?: number
  /** Id of the shopper's registration. */
  userApplyId?: Id
}

export const getActivityDetail = (data: { id: Id }) =>
  getRecord<RegistrationActivity>('/api/frontapi/activitydetail/activity/get', data)
/** Returns whether the member may register for the activity now, or change an existing registration. */
export const getActivityCanApply = (data: { id: Id }) =>
  getValue<boolean>('/api/frontapi/activitydetail/can/apply/get', data)
export const searchActivity = (data: ActivitySearch) =>
  postRecord<{ activityList?: FoundActivity[]; totalNum: number }>('/search/frontapi/activity/list', data)
/**
 * Returns the shopper's own registration for each activity. In spite of its name, `userId` takes the ids of the
 * activities.
 */
export const activityCheckList = (data: { userId: Id[] }) =>
  postList<ActivityCheck>('/api/frontapi/activitysearch/activity/check/list', data)

const loadRegistrations = (
  data: Paging & {
    filters: {
      status: CodeOf<typeof registrationStatuses>
      name?: string
      activityStatus?: CodeOf<typeof activityStatuses>
    }
  },
) => postList<FoundActivity>('/api/frontapi/activitysearch/activity/user/list', data)
/** Returns the activities for which the member has registered, each with its `userApplyId`. */
export const getActivityUserList = (...args: Parameters<typeof loadRegistrations>) =>
  loadAfterChanges('registration', () => loadRegistrations(...args))
/**
 * Returns the activities for which the member has a valid registration. The `userApplyId` in an activity's details
 * can't show this, since it may belong to a cancelled registration.
 */
const loadOwnActivities = async () =>
  (await loadRegistrations({ page: 1, limit: 100, filters: { status: registrationStatuses.valid } })).data

const registrationPath = '/api/frontapi/activityregistration/activity/user/apply/add'
/**
 * Registers the member for the activity `applyId`. If `id` is set, changes the registration with this id instead. A
 * member has at most one valid registration per activity, besides cancelled ones. After a lost response, a new
 * registration may come again with corrections, which then replace the first version.
 */
export const addActivityRegistration = (data: RegistrationForm & { id?: Id; userId: Id; applyId: Id }) =>
  data.id
    ? postWithRetry(registrationPath, data, { record: 'registration', noFormHasValue: true })
    : sendOnce({
        name: `registration ${data.applyId}`,
        resultPage: 'ActivityList',
        content: data,
        record: 'registration',
        send: (options) => minRequest.post(registrationPath, data, options),
        find: async () => (await loadOwnActivities()).some(({ id }) => sameId(id, data.applyId)),
      })
/** Cancels a registration. `id` is the registration's, not the activity's. */
export const cancelActivity = (data: { id: Id }) =>
  sendOnce({
    name: `cancel registration ${data.id}`,
    resultPage: 'ActivityList',
    record: 'registration',
    send: (options) => minRequest.post('/api/frontapi/activitydetail/activity/cancel/apply/update', data, options),
    find: async () => !(await loadOwnActivities()).some(({ userApplyId }) => sameId(userApplyId, data.id)),
  })
/**
 * Returns the data that the member entered for a registration. `id` is the registration's. If the response is empty,
 * the registration counts as valid, without any data.
 */
export const getUserActivityInfo = (data: { id: Id }) =>
  loadAfterChanges('registration', () =>
    getRecord<RegistrationApply>('/api/frontapi/activitydetail/activity/user/get', data),
  ).then(withDefaults({}))
