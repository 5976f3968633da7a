/*
 * Answers a logged-in member's requests for the points balance, for the record of sign-in days and
 * for today's sign-in, with all values taken from the sandbox's world.
 */
import type { SignInMonth } from '@/api/points'
import { needsLogin, defineServices } from '../service'
import { balanceOf, signInStreakOf, signInDaysOf, collectSignInPoints, timeText } from '../world'

export default defineServices({
  'GET /membra-web/frontapi/myintegral/account/get': needsLogin(({ member }) => ({
    balanceAmount: balanceOf(member.id, 'points'),
    headPicUrl: member.headPicUrl,
  })),

  'GET /membra-web/frontapi/mysign/record/get': needsLogin(({ query, member }): SignInMonth => {
    const signed = signInDaysOf(member.id)
    // Days are compared as text, with both ends included, so the bounds must have the same form as
    // the signed days.
    const { startDateStr = '', endDateStr = '9999' } = query
    return {
      continueSignNum: signInStreakOf(member.id),
      isSigned: Number(signed.has(timeText().slice(0, 10))),
      signDayList: [...signed].filter((day) => day >= startDateStr && day <= endDateStr),
    }
  }),
  'POST /membra-web/frontapi/mysign/record/add': needsLogin(({ member }) => {
    const amount = collectSignInPoints(member.id)
    return { amount, message: amount ? '签到成功' : '今日已签到' }
  }),
})
