import { randomBytes } from 'node:crypto'
import { minute, now } from './clock'
import { dropRows, table } from './table'

/** How members prove who they are. `anyNumber`: a code that was sent to a number which needn't be the account's. */
export const ways = { sms: 1, password: 2, email: 3, payPassword: 4, anyNumber: 5 } as const
export type Way = (typeof ways)[keyof typeof ways]

/** The proof of a passed check, good for one change by this member. */
export interface Ticket {
  id: string
  memberId: number
  scene: number
  way: Way
  /** The number that was checked. */
  mobile: string
  /** What it is for, where the scene alone doesn't say it. */
  subject?: string
  madeAt: number
}

const life = 10 * minute

const tickets = table<Ticket>('tickets', () => [])

export function addTicket(memberId: number, scene: number, way: Way, mobile = '', subject?: string) {
  const id = randomBytes(24).toString('hex')
  tickets.push({ id, memberId, scene, way, mobile, subject, madeAt: now() })
  return id
}

/** Uses the ticket up, if it is one for just this. */
export function takeTicket(id: unknown, isRight: (ticket: Ticket) => boolean) {
  dropRows(tickets, ({ madeAt }) => now() - madeAt > life)
  const ticket = tickets.find((ticket) => ticket.id === id)
  if (!ticket || !isRight(ticket)) return undefined
  dropRows(tickets, (row) => row === ticket)
  return ticket
}
