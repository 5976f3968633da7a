import { randomBytes } from 'node:crypto'
import { hour, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** Providers by the codes that the app knows them under. */
export const providers = { weixin: 1, weibo: 3, qq: 7, apple: 9 } as const
export type Provider = keyof typeof providers

interface OutsideAccount {
  provider: Provider
  /** Who it is at the provider. */
  openId: string
  memberId: number
}

export const outsideAccounts = table<OutsideAccount>('outsideAccounts', () => [])

export const outsideAccountOf = (provider: Provider, openId: string) =>
  outsideAccounts.find((account) => account.provider === provider && account.openId === openId)

export interface OutsideLogin {
  /** Known to the app as `unionLoginId`. */
  id: string
  provider: Provider
  openId: string
  nickname: string
  headPicUrl: string
  madeAt: number
}

/** Shoppers whom a provider has just vouched for, until they are bound to a member. */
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

/** A member has one account at each provider, and each account one member. */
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
