import type { DiscountCode } from '@/api/referral'
import { needsLogin, paged, refuse, services, type Call } from '../service'
import { discountCodes, memberCodes, nextId, now, timeText, type Member } from '../world'

/** The member's codes that can be used, or the others. */
function codesOf(member: Member, { status = 1 }: Call['query']): DiscountCode[] {
  return memberCodes
    .filter(({ memberId }) => memberId === member.id)
    .flatMap(({ id, codeId, usedAt }) => {
      const code = discountCodes.find((code) => code.id === codeId)!
      if ((!usedAt && code.endTime > now()) !== (Number(status) === 1)) return []
      return {
        id,
        referralCode: code.code,
        type: 2,
        hermesSubType: code.subType,
        discount: code.rate,
        reductionAmount: code.off,
        fullAmount: code.least,
        reductionLimit: code.mostOff,
        startTime: timeText(code.startTime),
        endTime: timeText(code.endTime),
        descZh: '每个优惠码每人限用一次',
        channelNames: ['Lumeno商城'],
        platformTypeNames: ['APP'],
      }
    })
}

const isOfType = ({ type }: Call['query']) => !type || Number(type) === 2

export default services({
  'GET /hermes-web/frontapi/mydiscountcode/code/list': needsLogin(({ query, member }) =>
    paged(isOfType(query) ? codesOf(member, query) : [], query),
  ),
  'GET /hermes-web/frontapi/mydiscountcode/code/count/get': needsLogin(({ query, member }) => {
    const total = codesOf(member, query).length
    return { total, rebateNum: 0, shareNum: total }
  }),
  'POST /hermes-web/frontapi/mydiscountcode/bind/add': needsLogin(({ body, member }) => {
    const typed = String(body.referralCode ?? '')
      .trim()
      .toUpperCase()
    const code = discountCodes.find((code) => code.code === typed)
    if (!code || code.endTime <= now()) throw refuse('优惠码不存在或已失效')
    if (memberCodes.some(({ memberId, codeId }) => memberId === member.id && codeId === code.id))
      throw refuse('您已添加过该优惠码')
    memberCodes.push({ id: nextId(memberCodes), memberId: member.id, codeId: code.id })
  }),
})
