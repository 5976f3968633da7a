import type { FollowState } from '@/api/common'
import type { MemberBaseInfo } from '@/api/member'

/** Who a community's member is, and how the shopper and they follow each other. */
export type CommunityPerson = MemberBaseInfo & Partial<FollowState> & Pick<FollowState, 'userId'>
