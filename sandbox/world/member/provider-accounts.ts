import { randomBytes } from 'node:crypto'
import { hour, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** Login providers with the codes that the app uses for them. */
export const loginProviderCodes = { weixin: 1, weibo: 3, qq: 7, apple: 9 } as const
export type LoginProvider = keyof typeof loginProviderCodes

interface ProviderAccount {
  provider: LoginProvider
  /** Id that the login provider, such as WeChat, has given to the person. */
  openId: string
  memberId: number
}

export const providerAccounts = table<ProviderAccount>('outsideAccounts', () => [])

export const findProviderAccount = (provider: LoginProvider, openId: string) =>
  providerAccounts.find((account) => account.provider === provider && account.openId === openId)

export interface ProviderLogin {
  /** Id of this login, which the app calls `unionLoginId`. */
  id: string
  provider: LoginProvider
  openId: string
  nickname: string
  headPicUrl: string
  madeAt: number
}

/** Logins that a provider has confirmed, but that aren't bound to a member yet. */
const providerLogins = table<ProviderLogin>('outsideLogins', () => [])

export function addProviderLogin(login: Omit<ProviderLogin, 'id' | 'madeAt'>) {
  const id = randomBytes(16).toString('hex')
  providerLogins.push({ ...login, id, madeAt: now() })
  return id
}

export function providerLoginById(id: unknown) {
  dropRows(providerLogins, ({ madeAt }) => now() - madeAt > hour)
  return providerLogins.find((login) => login.id === id)
}

/**
 * Binds the provider's account to a member. Returns `false` if the account is already bound to another member, or the
 * member to another account at this provider.
 */
export function bindProviderAccount(login: ProviderLogin, memberId: number) {
  const { provider, openId } = login
  const taken = providerAccounts.find(
    (account) => account.provider === provider && (account.openId === openId) !== (account.memberId === memberId),
  )
  if (taken) return false
  if (!findProviderAccount(provider, openId)) providerAccounts.push({ provider, openId, memberId })
  dropRows(providerLogins, (row) => row === login)
  return true
}
