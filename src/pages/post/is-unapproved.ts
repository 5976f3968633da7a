import type { PostInfo } from '@/api/post'
import { postStatuses } from '@/api/post-codes'

/** Nobody but its author sees the post yet, and nobody can comment on it. */
export const isUnapproved = ({ auditStatus }: Pick<PostInfo, 'auditStatus'>): boolean =>
  auditStatus === postStatuses.inReview || auditStatus === postStatuses.refused
