/*
 * Answers a maker's requests about their own account: status and inviting maker, proof of the
 * mobile number, earnings, withdrawals and share posters. Amounts come from the world's accounts
 * and applications and pass through toYuan before they are sent. Proving the mobile number takes
 * two requests in order, one that sends a code and one that consumes it and may make the maker
 * active. Most handlers need a login, but the status request also answers visitors.
 */
import type { DistributionApplyInfo } from '@/api/distribution'
import type { CashOutRecord, MakerAccountTotals, MakerInfo, MakerOrderTotals } from '@/api/maker'
import { agreementStatuses, cashOutStatuses, makerStatuses } from '@/api/codes/earning'
import { validMakerNum, maskMobile } from '../identity'
import { requestedIncomeAccount, isInPeriod } from './account-transactions'
import { posterPictureUrl } from '../pictures/picture-urls'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices } from '../service'
import { distributorConditions } from './distribution'
import {
  accountOf,
  moneyApplicationsOf,
  makerConditions,
  makerByNumber,
  memberByMobile,
  ordersWithMakerEarnings,
  makerPapersOf,
  sendVerificationCode,
  makerOrderTotals,
  consumeVerificationCode,
  timeText,
  toYuan,
  type MoneyApplication,
} from '../world'

/**
 * Sending and checking a code must use the same scene, or the code that was sent wouldn't be
 * found.
 */
const mobileProofScene = 16

const shopWindowPoster = (title: string, text: string, ...emojis: string[]) =>
  posterPictureUrl({ title, text, emojis, look: 'rose', scene: 'sun', width: 600, height: 600 })

/**
 * Gives the status code and the label shown for each state of an application. A new state needs an
 * entry here, because cashOutRecord destructures the result.
 */
const cashOutStatusByDecision = {
  open: [cashOutStatuses.running, '提现中'],
  approved: [cashOutStatuses.succeeded, '提现成功'],
  refused: [cashOutStatuses.failed, '提现失败'],
} as const

function cashOutRecord({ id, amount, status, createdAt, receiver }: MoneyApplication): CashOutRecord {
  const [auditStatus, auditStatusStr] = cashOutStatusByDecision[status]
  // The withdrawal's code joins the digits of this text with the id padded to six places, so id 42
  // ends it with 000042. Both parts are stored, so the code is the same on every load.
  const createTimeStr = timeText(createdAt)
  return {
    bankName: receiver?.bankName,
    accountNo: receiver?.accountNo ?? '',
    cashAmount: toYuan(amount),
    cashOutCode: `${createTimeStr.replace(/\D/g, '')}${String(id).padStart(6, '0')}`,
    createTimeStr,
    auditStatus,
    auditStatusStr,
  }
}

export const alternatives = defineAlternatives({
  'GET /agent-web/api/makerApi/getMakerInfoByUserId': ({ data }) => {
    // This form of the answer has the maker's number as a number. A member without one is left
    // alone, as converting `undefined` would give NaN.
    if (data.makerNum) data.makerNum = Number(data.makerNum)
  },
})

export default defineServices({
  'GET /agent-web/api/makerApi/getMakerInfoByUserId': ({ member }): MakerInfo => {
    // A visitor without login gets status 0 instead of a refusal.
    if (!member) return { id: '', makerStatus: 0 }
    const { id, makerNum, makerStatus = 0, mobile, headPicUrl, nickname, parentMakerNum } = member
    // A member who has sent no papers gets `undefined` for these fields. `signedAt` decides below
    // whether the agreement counts as signed.
    const { idCardName, category, accountType, signedAt } = makerPapersOf(id) ?? {}
    const parent = makerByNumber(parentMakerNum)
    return {
      id,
      makerStatus,
      makerNum,
      makerMobile: maskMobile(mobile),
      headPicUrl,
      nickname,
      name: nickname,
      idCardName,
      category,
      accountType,
      tlAuditStatus: signedAt ? agreementStatuses.signed : 1,
      parentMakerNum,
      parentName: parent?.nickname,
      parentMobile: parent && maskMobile(parent.mobile),
    }
  },

  'POST /agent-web/api/agentApi/getPersonalApplyInfo': needsLogin(({ member }): DistributionApplyInfo => ({
    ...distributorConditions(member),
    ...makerConditions(member),
  })),

  'POST /agent-web/frontapi/checkMakerNum': ({ body }) => {
    const mobile = String(body.makerMobile ?? '')
    // The result isn't used, so a wrong number stops the request only if this call throws.
    validMakerNum(body.makerNum, mobile)
    // Gives null both for an unknown mobile number and for a member whom no maker has invited.
    return memberByMobile(mobile)?.parentMakerNum || null
  },

  // Sends the verification code to the maker's own mobile number, never to a number from the request.
  'POST /membra-web/frontapi/allinpay/sendVerificationCode': needsLogin(({ member }) => {
    if (!member.makerNum) throw refuse('您还不是创客')
    if (!sendVerificationCode(member.mobile, mobileProofScene))
      throw refuse('发送验证码到达上限，请以最后一次验证码为准', '010021')
  }),
  'POST /membra-web/frontapi/allinpay/bindPhone': needsLogin(({ body, member }) => {
    // The code is checked before the status changes, so a wrong code leaves the maker as before.
    if (!consumeVerificationCode(member.mobile, body.verificationCode, mobileProofScene)) throw refuse('验证码错误')
    // Only a maker whose mobile number was the last open step becomes active. In any other status,
    // such as waiting for approval, a right code changes nothing.
    if (member.makerStatus === makerStatuses.mobileUnverified) member.makerStatus = makerStatuses.active
  }),

  'POST /agent-web/makerOrder/countCom': needsLogin(({ body, member }): MakerAccountTotals[] => {
    const { free, frozen, onWay, withdrawn, earned } = accountOf(member.id, requestedIncomeAccount(body))
    // The totals are sent as a list with a single element.
    return [
      {
        totalCommission: toYuan(earned),
        freezenAmount: toYuan(frozen),
        cashingOutAmount: toYuan(onWay),
        cashedOutAmount: toYuan(withdrawn),
        balanceAmount: toYuan(free),
      },
    ]
  }),
  'POST /agent-web/makerOrder/countOrderByTime': needsLogin(({ body, member }): MakerOrderTotals => {
    // The totals cover only orders created within the requested period.
    const sold = ordersWithMakerEarnings(member.id).filter(({ createdAt }) =>
      isInPeriod(createdAt, body.startTime, body.endTime),
    )
    return makerOrderTotals(member.id, sold)
  }),
  'POST /fintra-web/cashOut/listRecordsPage': needsLogin(({ body, member }) => {
    // Applications become records before the filter, because the request names the `auditStatus`
    // of a record and not the state of an application. Without a wanted status, all records are
    // paged.
    const rows = moneyApplicationsOf(member.id, 'maker', 'share').map(cashOutRecord)
    const wanted = body.filters?.auditStatus
    return pageResponse(
      rows.filter(({ auditStatus }) => !wanted || auditStatus === Number(wanted)),
      body,
    )
  }),

  'POST /agent-web/frontapi/sharePoster/get': () => [
    shopWindowPoster('我的小店开张啦', '挑好的 都在这里', '🛍️', '🍓', '🎧'),
    shopWindowPoster('好物不贵', '快来逛逛', '🎁', '🧸', '👟'),
    shopWindowPoster('这周都买什么', '跟着我挑', '🍳', '🪴', '📚'),
  ],
})
