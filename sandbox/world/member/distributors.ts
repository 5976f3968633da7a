import { day, now } from '../tools/clock'
import { table } from '../tools/table'
import { communityPeople } from '../community/people'

/** Member who recommends the shop to others for a commission, or has applied to do so. */
export interface Distributor {
  memberId: number
  status: 'open' | 'approved' | 'refused'
  appliedAt: number
  decidedAt?: number
}

/**
 * Sample distributors: the demo member (10001), three of the demo member's customers, and a customer whose application
 * is still open.
 */
export const distributors = table<Distributor>('distributors', () => [
  ...[10001, 10012, 10013, 10015].map((memberId, index): Distributor => {
    const appliedAt = now() - (390 - 90 * index) * day
    return { memberId, status: 'approved', appliedAt, decidedAt: appliedAt + day / 2 }
  }),
  { memberId: 10014, status: 'open', appliedAt: now() - day },
])

export const distributorOf = (memberId?: number) =>
  distributors.find((one) => one.memberId === memberId && one.status === 'approved')

/** Saves an application, or opens a refused one again. Open and approved applications stay as they are. */
export function applyAsDistributor(memberId: number) {
  const known = distributors.find((one) => one.memberId === memberId)
  if (!known) distributors.push({ memberId, status: 'open', appliedAt: now() })
  else if (known.status === 'refused') Object.assign(known, { status: 'open', appliedAt: now(), decidedAt: undefined })
}

export function decideOnDistributor(one: Distributor, isFine: boolean) {
  if (one.status === 'open') Object.assign(one, { status: isFine ? 'approved' : 'refused', decidedAt: now() })
}

/** Member who has registered through another member's invitation. */
export interface Customer {
  memberId: number
  inviterId: number
  boundAt: number
}

export const customers = table<Customer>('customers', () => [
  ...[10011, 10012, 10013, 10014, 10015, 10016, ...communityPeople.slice(0, 6).map(({ id }) => id)].map(
    (memberId, index) => ({ memberId, inviterId: 10001, boundAt: now() - (380 - 22 * index) * day }),
  ),
  ...communityPeople.slice(6, 10).map(({ id }, index) => ({
    memberId: id,
    inviterId: index % 2 ? 10013 : 10012,
    boundAt: now() - (90 - 20 * index) * day,
  })),
])

export const customersOf = (inviterId: number) => customers.filter((one) => one.inviterId === inviterId)

/** Saves who has invited a new member. */
export const bindCustomer = (memberId: number, inviterId: number) =>
  customers.push({ memberId, inviterId, boundAt: now() })
