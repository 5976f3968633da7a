import { day, now } from '../tools/clock'
import { table } from '../tools/table'
import { demoMemberProfiles } from '../community/demo-member-profiles'

/** Member who is a distributor, or has applied to become one. */
export interface Distributor {
  memberId: number
  status: 'open' | 'approved' | 'refused'
  appliedAt: number
  decidedAt?: number
}

/**
 * Demo distributors: the demo member (10001), three of the demo member's customers, and a customer whose application is
 * still open.
 */
export const distributors = table<Distributor>('distributors', () => [
  ...[10001, 10012, 10013, 10015].map((memberId, index): Distributor => {
    const appliedAt = now() - (390 - 90 * index) * day
    return { memberId, status: 'approved', appliedAt, decidedAt: appliedAt + day / 2 }
  }),
  { memberId: 10014, status: 'open', appliedAt: now() - day },
])

export const approvedDistributorOf = (memberId?: number) =>
  distributors.find((one) => one.memberId === memberId && one.status === 'approved')

/**
 * Saves a member's application to become a distributor, or opens a refused one again. Open and approved applications
 * stay as they are.
 */
export function applyAsDistributor(memberId: number) {
  const existing = distributors.find((one) => one.memberId === memberId)
  if (!existing) distributors.push({ memberId, status: 'open', appliedAt: now() })
  else if (existing.status === 'refused')
    Object.assign(existing, { status: 'open', appliedAt: now(), decidedAt: undefined })
}

export function decideOnDistributor(distributor: Distributor, isApproved: boolean) {
  if (distributor.status === 'open')
    Object.assign(distributor, { status: isApproved ? 'approved' : 'refused', decidedAt: now() })
}

/** Member who has registered through another member's invitation. */
export interface InvitedMember {
  memberId: number
  inviterId: number
  boundAt: number
}

export const invitedMembers = table<InvitedMember>('customers', () => [
  ...[10011, 10012, 10013, 10014, 10015, 10016, ...demoMemberProfiles.slice(0, 6).map(({ id }) => id)].map(
    (memberId, index) => ({ memberId, inviterId: 10001, boundAt: now() - (380 - 22 * index) * day }),
  ),
  ...demoMemberProfiles.slice(6, 10).map(({ id }, index) => ({
    memberId: id,
    inviterId: index % 2 ? 10013 : 10012,
    boundAt: now() - (90 - 20 * index) * day,
  })),
])

export const membersInvitedBy = (inviterId: number) => invitedMembers.filter((one) => one.inviterId === inviterId)

export const saveInviter = (memberId: number, inviterId: number) =>
  invitedMembers.push({ memberId, inviterId, boundAt: now() })
