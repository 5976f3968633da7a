import { getList } from './ask'
import type { Id } from './types'

export interface MemberLevel {
  id: Id
  /** Set on the member's own level. */
  current: boolean
  levelName?: string
  iconUrl?: string
  /** The member's growth value so far, the same on all levels. */
  userValue?: number
  /** The growth value that this level starts at, and the next one. */
  growthValue?: number
  nextGrowthValue?: number
}

/** All levels, the lowest first. */
export const levelInfo = () => getList<MemberLevel>('/crm-web/frontapi/myvipcenter/level/list')
