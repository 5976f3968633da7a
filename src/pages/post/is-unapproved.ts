import { postStatuses } from '@/api/codes/community'
import type { PostInfo } from '@/api/post'

/** Nobody but its author sees the post yet, and nobody can comment on it. */
export const isUnapproved = ({ auditStatus }: Pick<PostInfo, 'auditStatus'>): boolean =>
  auditStatus === postStatuses.inReview || auditStatus === postStatuses.refused
