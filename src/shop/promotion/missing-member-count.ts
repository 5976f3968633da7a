import type { CollageGroup } from '@/api/collage'
import { withUnknownDash } from '@/utils/amounts'

/** Returns how many more members a group purchase needs, or "--" if that isn't known. */
export const missingMemberCount = (group: Pick<CollageGroup, 'targetMembers' | 'currentMembers'>) =>
  withUnknownDash(group.targetMembers - group.currentMembers)
