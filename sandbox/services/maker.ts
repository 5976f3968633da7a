import type { DistributionApplyInfo } from '@/api/distribution'
import type { MakerInfo } from '@/api/maker'
import { checkMakerNum } from '../identity'
import { posterPicture } from '../pictures/addresses'
import { needsLogin, refuse, services } from '../service'
import { memberOf, ordersOf, paymentAmount, sendCode, takeCode, toCents } from '../world'

const proof = 16

/** Whoever has bought for so many yuan may recommend the shop to others. */
const spentByMakers = 1000

const shopWindow = (title: string, text: string, ...emojis: string[]) =>
  posterPicture({ title, text, emojis, look: 'rose', scene: 'sun', width: 600, height: 600 })

export default services({
  'GET /agent-web/api/makerApi/getMakerInfoByUserId': ({ member }): MakerInfo => {
    if (!member) return { id: '', makerStatus: 0 }
    const { id, makerNum, makerStatus = makerNum ? 3 : 0, mobile, headPicUrl, nickname, parentMakerNum } = member
    return { id, makerStatus, makerNum, makerMobile: mobile, headPicUrl, nickname, parentMakerNum }
  },

  'POST /agent-web/api/agentApi/getPersonalApplyInfo': needsLogin(({ member }): DistributionApplyInfo => {
    const spent = toCents(
      ordersOf(member.id)
        .filter(({ paidAt, cancelledAt }) => paidAt && !cancelledAt)
        .reduce((sum, order) => sum + paymentAmount(order), 0),
    )
    return {
      canApply: 4,
      makerPayTotalOn: true,
      makerPayTotal: spentByMakers,
      makerHistoryOrderAmount: spent,
      makerCanApply: !member.makerNum && spent >= spentByMakers,
    }
  }),

  'POST /agent-web/frontapi/checkMakerNum': ({ body }) => {
    const mobile = String(body.makerMobile ?? '')
    checkMakerNum(body.makerNum, mobile)
    return memberOf(mobile)?.parentMakerNum || null
  },

  // Whose number it is, only the session says.
  'POST /membra-web/frontapi/allinpay/sendVerificationCode': needsLogin(({ member }) => {
    if (!member.makerNum) throw refuse('您还不是创客')
    if (!sendCode(member.mobile, proof)) throw refuse('发送验证码到达上限，请以最后一次验证码为准', '010021')
  }),
  'POST /membra-web/frontapi/allinpay/bindPhone': needsLogin(({ body, member }) => {
    if (!takeCode(member.mobile, body.verificationCode, proof)) throw refuse('验证码错误')
    if (member.makerStatus === 5) member.makerStatus = 3
  }),

  'POST /agent-web/frontapi/sharePoster/get': () => [
    shopWindow('我的小店开张啦', '挑好的 都在这里', '🛍️', '🍓', '🎧'),
    shopWindow('好物不贵', '快来逛逛', '🎁', '🧸', '👟'),
    shopWindow('这周都买什么', '跟着我挑', '🍳', '🪴', '📚'),
  ],
})
