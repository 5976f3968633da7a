import { getActivityUserList, type FoundActivity } from '@/api/activity-registration'
import { registrationStatuses } from '@/api/codes/community'
import { usePagedList } from '@/hooks'

/** What the member has registered for. */
export const useOwnActivities = (filter: () => { name?: string; activityStatus?: number }) =>
  usePagedList<FoundActivity>(
    (page, limit) => getActivityUserList({ page, limit, filters: { ...filter(), status: registrationStatuses.valid } }),
    { key: 'userApplyId' },
  )
