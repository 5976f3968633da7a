import type { CollageGroup } from '@/api/collage'
import { orUnknown } from '@/utils/cents'

/** How many more members a group wants. */
export const missingMembers = (group: Pick<CollageGroup, 'targetMembers' | 'currentMembers'>) =>
  orUnknown(group.targetMembers - group.currentMembers)
