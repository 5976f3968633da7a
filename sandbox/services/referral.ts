import type { DiscountCode } from '@/api/referral'
import { needsLogin, paged, refuse, services, type Call } from '../service'
import {
  discountCodes,
  isCodeUsable,
  memberCodes,
  nextId,
  now,
  timeText,
  type DiscountCode as DiscountCodeOffer,
  type Member,
} from '../world'

/** What everybody may see of a code. */
export const codeFace = (code: DiscountCodeOffer) => ({
  referralCode: code.code,
  hermesSubType: code.subType,
  discount: code.rate,
  reductionAmount: code.off,
  fullAmount: code.least,
  reductionLimit: code.mostOff,
  startTime: timeText(code.startTime),
  endTime: timeText(code.endTime),
})

/** The member's codes that can be used, or the others. */
function codesOf(member: Member, { status = 1 }: Call['query']): DiscountCode[] {
  return memberCodes
    .filter(({ memberId }) => memberId === member.id)
    .filter((own) => isCodeUsable(own) === (Number(status) === 1))
    .toReversed()
    .map(({ id, codeId }) => {
      const code = discountCodes.find((code) => code.id === codeId)!
      return {
        id,
        ...codeFace(code),
        type: code.rebate ? 1 : 2,
        tips: code.rebate,
        descZh: '每个优惠码每人限用一次',
        channelNames: ['Lumeno商城'],
        platformTypeNames: ['APP'],
      }
    })
}

const ofType = (codes: DiscountCode[], wanted: unknown) =>
  wanted ? codes.filter(({ type }) => type === Number(wanted)) : codes

export default services({
  'GET /hermes-web/frontapi/mydiscountcode/code/list': needsLogin(({ query, member }) =>
    paged(ofType(codesOf(member, query), query.type), query),
  ),
  'GET /hermes-web/frontapi/mydiscountcode/code/count/get': needsLogin(({ query, member }) => {
    const codes = codesOf(member, query)
    return { total: codes.length, rebateNum: ofType(codes, 1).length, shareNum: ofType(codes, 2).length }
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
