/*
 * Lists and counts a member's discount codes and binds new ones, either typed in by the member or
 * received through a share link. The offers themselves are in `discountCodes`, while
 * `memberDiscountCodes` links them to members, so each row joins the two. Both ways of binding
 * check the expiry and then rely on `addMemberDiscountCode` to report a code that the member
 * already has. Receiving a share needs no login: an SMS code proves the mobile number, and an
 * unknown number is registered on the way.
 */
import { codeScene } from '@/api/codes/member'
import { discountCodeTypes } from '@/api/codes/card'
import type { DiscountCode } from '@/api/referral'
import { ShareBizType } from '@/api/codes/share'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices, type Call } from '../service'
import { decryptMobile } from '../identity'
import {
  addMemberDiscountCode,
  discountCodeByText,
  discountCodes,
  isDiscountCodeUsable,
  memberDiscountCodes,
  memberByMobile,
  now,
  shareLinks,
  timeText,
  type DiscountCode as DiscountCodeOffer,
  type Member,
  type ShareLink,
} from '../world'
import { consumeCodeOrRefuse, registerMember } from './login'

export const publicDiscountCodeFields = (code: DiscountCodeOffer) => ({
  referralCode: code.code,
  hermesSubType: code.subType,
  discount: code.rate,
  reductionAmount: code.off,
  fullAmount: code.least,
  reductionLimit: code.mostOff,
  startTime: timeText(code.startTime),
  endTime: timeText(code.endTime),
})

/**
 * `bizValue` must be JSON text with a `referralCode`, so pass only links that share a discount
 * code.
 */
export const sharedDiscountCode = ({ bizValue }: Pick<ShareLink, 'bizValue'>) =>
  discountCodeByText(JSON.parse(bizValue).referralCode)

/**
 * Returns the member's discount codes. With a `status` of 1, or without a `status`, returns the codes that can be used.
 * Otherwise returns all others.
 */
function discountCodeRowsOf(member: Member, { status = 1 }: Call['query']): DiscountCode[] {
  return memberDiscountCodes
    .filter(({ memberId }) => memberId === member.id)
    .filter((own) => isDiscountCodeUsable(own) === (Number(status) === 1))
    .toReversed()
    .map(({ id, codeId }) => {
      // Each saved link must point to an existing offer; a removed offer would make the whole list
      // fail.
      const code = discountCodes.find((code) => code.id === codeId)!
      return {
        id,
        ...publicDiscountCodeFields(code),
        type: code.rebate ? discountCodeTypes.rebate : discountCodeTypes.share,
        tips: code.rebate,
        descZh: '每个优惠码每人限用一次',
        channelNames: ['Lumeno商城'],
        platformTypeNames: ['APP'],
      }
    })
}

/**
 * Without a wanted type, all codes pass. The query value is text, so it is converted before the
 * strict comparison.
 */
const filterByType = (codes: DiscountCode[], wanted: unknown) =>
  wanted ? codes.filter(({ type }) => type === Number(wanted)) : codes

export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/mydiscountcode/code/list': ({ data }) => {
    for (const code of data) delete code.fullAmount
  },
})

export default defineServices({
  'GET /hermes-web/frontapi/mydiscountcode/code/list': needsLogin(({ query, member }) =>
    pageResponse(filterByType(discountCodeRowsOf(member, query), query.type), query),
  ),
  'GET /hermes-web/frontapi/mydiscountcode/code/count/get': needsLogin(({ query, member }) => {
    // `status` applies here, too: without it, all three numbers cover usable codes only. Every row
    // is either rebate or share, so these two add up to `total`.
    const codes = discountCodeRowsOf(member, query)
    return {
      total: codes.length,
      rebateNum: filterByType(codes, discountCodeTypes.rebate).length,
      shareNum: filterByType(codes, discountCodeTypes.share).length,
    }
  }),
  'POST /hermes-web/frontapi/mydiscountcode/bind/add': needsLogin(({ body, member }) => {
    const code = discountCodeByText(body.referralCode)
    // A code whose end time is exactly now already counts as expired.
    if (!code || code.endTime <= now()) throw refuse('优惠码不存在或已失效')
    if (!addMemberDiscountCode(member.id, code.id)) throw refuse('您已添加过该优惠码')
  }),
  'POST /hermes-web/frontapi/mydiscountcode/share/bind/add': (call) => {
    const { shareCode, captchas } = call.body
    const mobile = decryptMobile(call.body.mobile)
    // The type is checked as well as the code, since links of other kinds carry different data in
    // `bizValue`.
    const share = shareLinks.find(({ bizType, code }) => bizType === ShareBizType.discountCode && code === shareCode)
    const code = share && sharedDiscountCode(share)
    if (!code) throw refuse('分享内容已失效')
    // Both checks of the share come before the SMS code is consumed, so a dead link doesn't use it
    // up. Expiry has its own code, which lets the caller tell it from other refusals.
    if (code.endTime <= now()) throw refuse('优惠码已过期', '050805')
    consumeCodeOrRefuse(mobile, captchas, codeScene.receiveDiscountCode)
    // Runs only after the SMS code was accepted, so a wrong code never creates a member.
    const { id } = memberByMobile(mobile) ?? registerMember(call, mobile)
    if (!addMemberDiscountCode(id, code.id)) throw refuse('您已领取过该优惠码')
  },
})
