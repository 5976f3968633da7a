import { minRequest } from '@/utils/request/min-request'

export interface SignInQuery {
  currentPage: number
  itemsPerPage: number
  incomeType: number
  ruleType: number
  startDateStr: string
  endDateStr: string
}

export interface SignInMonth {
  /** Days in a row. */
  continueSignNum: number
  /** 1 when today is signed. */
  isSigned: number
  signDayList: string[]
}

/** How many points the member has. */
export const accountInfo = () =>
  minRequest.get<{ balanceAmount: number; headPicUrl: string }>('/membra-web/frontapi/myintegral/account/get')
/** On which days the member has signed in. */
export const signRead = (data: SignInQuery) =>
  minRequest.get<SignInMonth>('/membra-web/frontapi/mysign/record/get', data)
/** `amount`: the points won; 0 for none, and then `message` says why. */
export const signWrite = () =>
  minRequest.post<{ amount: number; message: string }>('/membra-web/frontapi/mysign/record/add')
