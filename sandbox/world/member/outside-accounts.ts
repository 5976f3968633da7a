import { randomBytes } from 'node:crypto'
import { hour, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** Login providers with the codes that the app uses for them. */
export const providers = { weixin: 1, weibo: 3, qq: 7, apple: 9 } as const
export type Provider = keyof typeof providers

interface OutsideAccount {
  provider: Provider
  /** Id of the person at the provider. */
  openId: string
  memberId: number
}

export const outsideAccounts = table<OutsideAccount>('outsideAccounts', () => [])

export const outsideAccountOf = (provider: Provider, openId: string) =>
  outsideAccounts.find((account) => account.provider === provider && account.openId === openId)

export interface OutsideLogin {
  /** Id of this login, which the app calls `unionLoginId`. */
  id: string
  provider: Provider
  openId: string
  nickname: string
  headPicUrl: string
  madeAt: number
}

/** Logins that a provider has confirmed, but that aren't bound to a member yet. */
const outsideLogins = table<OutsideLogin>('outsideLogins', () => [])

export function addOutsideLogin(login: Omit<OutsideLogin, 'id' | 'madeAt'>) {
  const id = randomBytes(16).toString('hex')
  outsideLogins.push({ ...login, id, madeAt: now() })
  return id
}

export function outsideLoginOf(id: unknown) {
  dropRows(outsideLogins, ({ madeAt }) => now() - madeAt > hour)
  return outsideLogins.find((login) => login.id === id)
}

/**
 * Binds the provider's account to a member. Returns `false` if the account is already bound to another member, or the
 * member to another account at this provider.
 */
export function bindOutsideLogin(login: OutsideLogin, memberId: number) {
  const { provider, openId } = login
  const taken = outsideAccounts.find(
    (account) => account.provider === provider && (account.openId === openId) !== (account.memberId === memberId),
  )
  if (taken) return false
  if (!outsideAccountOf(provider, openId)) outsideAccounts.push({ provider, openId, memberId })
  dropRows(outsideLogins, (row) => row === login)
  return true
}
