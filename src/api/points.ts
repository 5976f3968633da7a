import { withDefaults } from '@/utils/with-defaults'
import { loadToShow } from '@/utils/send-in-turn'
import { sendOnce } from '@/utils/sending'
import { getRecord, postRecord } from './requests'
import { transactionDirections } from './codes/account'
import { flowList } from './income'

/** Period for which the daily check-ins are requested. Both days are included and written as "YYYY-MM-DD". */
interface SignInQuery {
  startDateStr?: string
  endDateStr?: string
}

export interface SignInMonth {
  /**
   * Number of days in a row on which the member has checked in, up to today. If the member hasn't checked in today yet,
   * up to yesterday.
   */
  continueSignNum: number
  /** 1 if the member has checked in today. */
  isSigned: number
  /**
   * Days on which the member has checked in, as "YYYY-MM-DD". Must contain all such days of the requested period,
   * whatever `itemsPerPage` says.
   */
  signDayList?: string[]
}

/**
 * Returns the member's number of points. Everything that earns or costs points (check-ins, coupons, orders, games) must
 * change this number and add a line to `flowList`.
 */
export const accountInfo = () =>
  getRecord<{ balanceAmount: number; headPicUrl?: string }>('/membra-web/frontapi/myintegral/account/get').then(
    withDefaults({ balanceAmount: 0 }),
  )
const loadCheckIns = (data: SignInQuery) =>
  getRecord<SignInMonth>('/membra-web/frontapi/mysign/record/get', {
    currentPage: 1,
    itemsPerPage: 10,
    incomeType: 0,
    ruleType: 101,
    ...data,
  }).then(withDefaults({ continueSignNum: 0, isSigned: 0 }))
/**
 * Returns the days on which the member has checked in. Without a period, the app needs only `isSigned`. The service may
 * ignore `currentPage`, `itemsPerPage`, `incomeType` and `ruleType`, which always have these values.
 */
export const signRead = (data: SignInQuery) => loadToShow('signIn', () => loadCheckIns(data))

/**
 * Returns the latest transactions that earned points. They have no ids, so the app recognises each by its JSON text.
 */
const loadLatestEarnings = async () => {
  const rows =
    (await flowList({ page: 1, limit: 20, type: transactionDirections.gain })).data.flowDetailList?.list ?? []
  return rows.map((row) => ({ ...row, text: JSON.stringify(row) }))
}
/**
 * Checks the member in for today. `amount` is the number of points won, which must be on the member's account at once.
 * If `amount` is 0, `message` says why. The points page promises 1 point for each check-in: "今日签到+1".
 */
export const signWrite = () =>
  sendOnce({
    name: 'signIn',
    record: 'signIn',
    resultPage: 'MyIntegralDetail',
    before: async () => (await loadLatestEarnings()).map(({ text }) => text),
    send: (options) =>
      postRecord<{ amount: number; message?: string }>('/membra-web/frontapi/mysign/record/add', {}, options).then(
        withDefaults({ amount: 0 }),
      ),
    async find(before) {
      if ((await loadCheckIns({})).data.isSigned !== 1) return
      const won = (await loadLatestEarnings()).filter(({ text }) => !before.includes(text))
      return { data: { amount: won.reduce((sum, { changeAmount }) => sum + changeAmount, 0), message: '签到成功' } }
    },
  })
