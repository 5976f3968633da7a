import { randomBytes } from 'node:crypto'
import { minute, now } from './clock'
import { dropRows, table } from './table'

/**
 * Methods by which members prove who they are. `anyNumber`: a code sent to a mobile number that needn't be the
 * account's.
 */
export const verificationMethods = { sms: 1, password: 2, email: 3, payPassword: 4, anyNumber: 5 } as const
export type VerificationMethod = (typeof verificationMethods)[keyof typeof verificationMethods]

/** Proof that a member has passed a check, such as entering a code. It is valid for one change. */
export interface VerificationTicket {
  id: string
  memberId: number
  scene: number
  way: VerificationMethod
  /** Mobile number that was checked, if `way` is `anyNumber`. Otherwise empty. */
  mobile: string
  /** Thing to which the proof is limited, such as a checkout with its amount. */
  subject?: string
  madeAt: number
}

const lifetime = 10 * minute

const tickets = table<VerificationTicket>('tickets', () => [])

export function addVerificationTicket(
  memberId: number,
  scene: number,
  way: VerificationMethod,
  mobile = '',
  subject?: string,
) {
  const id = randomBytes(24).toString('hex')
  tickets.push({ id, memberId, scene, way, mobile, subject, madeAt: now() })
  return id
}

/** Returns a ticket and deletes it, if it hasn't expired and `isRight` accepts it. Otherwise returns `undefined`. */
export function consumeVerificationTicket(id: unknown, isRight: (ticket: VerificationTicket) => boolean) {
  dropRows(tickets, ({ madeAt }) => now() - madeAt > lifetime)
  const ticket = tickets.find((ticket) => ticket.id === id)
  if (!ticket || !isRight(ticket)) return undefined
  dropRows(tickets, (row) => row === ticket)
  return ticket
}
