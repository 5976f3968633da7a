import { table } from '../tools/table'

/** Someone who can't prove who they are asks the staff for help. */
export interface Appeal {
  /** Where they can be reached. */
  phone: string
  /** What the account was once bound to. */
  mobile: string
  email: string
  weixin: string
  qq: string
  remarks: string
  sentAt: number
  isDone: boolean
}

export const appeals = table<Appeal>('appeals', () => [])
