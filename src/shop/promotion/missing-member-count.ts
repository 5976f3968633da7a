import type { CollageGroup } from '@/api/collage'
import { dashIfUnknown } from '@/utils/amounts'

/** Returns how many more members a group purchase needs, or "--" if that isn't known. */
export const missingMemberCount = (group: Pick<CollageGroup, 'targetMembers' | 'currentMembers'>) =>
  dashIfUnknown(group.targetMembers - group.currentMembers)
