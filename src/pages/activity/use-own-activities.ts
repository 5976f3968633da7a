import { getActivityUserList, type FoundActivity } from '@/api/activity-registration'
import { registrationStatuses } from '@/api/codes/community'
import { usePagedList } from '@/hooks'

/** Returns the list of activities for which the member is registered. */
export const useOwnActivities = (filter: () => { name?: string; activityStatus?: number }) =>
  usePagedList<FoundActivity>(
    (page, limit) => getActivityUserList({ page, limit, filters: { ...filter(), status: registrationStatuses.valid } }),
    { key: 'userApplyId' },
  )
