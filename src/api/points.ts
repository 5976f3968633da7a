import { orNone } from '@/utils/or-none'
import { sendOnce } from '@/utils/sending'
import { getRecord, postRecord } from './ask'
import { changeTypes } from './codes/account'
import { flowList } from './income'

/** "YYYY-MM-DD", both days included. */
interface SignInQuery {
  startDateStr?: string
  endDateStr?: string
}

export interface SignInMonth {
  /** Days in a row up to today, or to yesterday as long as today isn't signed. */
  continueSignNum: number
  /** 1: today. */
  isSigned: number
  /** "YYYY-MM-DD": all between the days asked for, however many `itemsPerPage` says. */
  signDayList?: string[]
}

/**
 * How many points the member has. Whatever earns or spends some (signing in, coupons, orders, games) changes it, and adds a
 * line to `flowList`.
 */
export const accountInfo = () =>
  getRecord<{ balanceAmount: number; headPicUrl?: string }>('/membra-web/frontapi/myintegral/account/get').then(
    orNone({ balanceAmount: 0 }),
  )
/**
 * On which days the member has signed in. Without days only `isSigned` is asked for. The other fields are always the same:
 * they may be ignored.
 */
export const signRead = (data: SignInQuery) =>
  getRecord<SignInMonth>('/membra-web/frontapi/mysign/record/get', {
    currentPage: 1,
    itemsPerPage: 10,
    incomeType: 0,
    ruleType: 101,
    ...data,
  }).then(orNone({ continueSignNum: 0, isSigned: 0 }))

/** They have no number of their own. */
const earned = async () => {
  const rows = (await flowList({ page: 1, limit: 20, type: changeTypes.gain })).data.flowDetailList?.list ?? []
  return rows.map((row) => ({ ...row, text: JSON.stringify(row) }))
}
/**
 * Signs today. `amount`: the points won, which are the member's at once; 0 for none, and then `message` says why. The page of
 * the points promises one: "今日签到+1".
 */
export const signWrite = () =>
  sendOnce({
    name: 'signIn',
    place: 'MyIntegralDetail',
    before: async () => (await earned()).map(({ text }) => text),
    send: () =>
      postRecord<{ amount: number; message?: string }>('/membra-web/frontapi/mysign/record/add').then(
        orNone({ amount: 0 }),
      ),
    async find(before) {
      if ((await signRead({})).data.isSigned !== 1) return
      const won = (await earned()).filter(({ text }) => !before.includes(text))
      return { data: { amount: won.reduce((sum, { changeAmount }) => sum + changeAmount, 0), message: '签到成功' } }
    },
  })
