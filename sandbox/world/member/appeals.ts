import { table } from '../tools/table'

/** Request for help from a person who can't prove that an account is theirs. */
export interface AccountAppeal {
  /** Number at which the staff can reach the person. */
  phone: string
  /** Mobile number to which the account was once bound. */
  mobile: string
  /** E-mail address to which the account was once bound. */
  email: string
  /** WeChat account to which the account was once bound. */
  weixin: string
  /** QQ number to which the account was once bound. */
  qq: string
  remarks: string
  sentAt: number
  isDone: boolean
}

export const accountAppeals = table<AccountAppeal>('appeals', () => [])
