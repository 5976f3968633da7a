import { getList } from './requests'
import type { Id } from './types'

export interface MemberLevel {
  id: Id
  /** Whether this is the member's own level. */
  current: boolean
  levelName?: string
  iconUrl?: string
  /** Growth points that the member has so far. The number is the same in all levels. */
  userValue?: number
  /** Growth points needed for this level. */
  growthValue?: number
  /** Growth points needed for the next level. */
  nextGrowthValue?: number
}

/** Returns all membership levels, lowest first. */
export const levelInfo = () => getList<MemberLevel>('/crm-web/frontapi/myvipcenter/level/list')
