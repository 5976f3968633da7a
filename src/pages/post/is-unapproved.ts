import { postStatuses } from '@/api/codes/community'
import type { PostInfo } from '@/api/post'

/**
 * Whether a post waits for approval or was refused. Such a post is visible to its author alone, and can't be commented
 * on.
 */
export const isUnapproved = ({ auditStatus }: Pick<PostInfo, 'auditStatus'>): boolean =>
  auditStatus === postStatuses.inReview || auditStatus === postStatuses.refused
