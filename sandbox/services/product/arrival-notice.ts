/*
 * Keeps the members' wishes to be told when a product is back, as rows in the shared
 * `arrivalNotices`. The list route turns a row into one entry per channel, and the add route turns
 * such entries back into a row. Saving replaces the previous wish, so a member has at most one row
 * per `mpId` here.
 */
import type { ArrivalNotice as NoticeRow } from '@/api/product'
import type { MessageTemplate } from '@/api/message'
import { arrivalNoticeChannels } from '@/api/codes/product'
import { maskMobile } from '../../identity'
import { needsLogin, refuse, defineServices } from '../../service'
import { arrivalNotices, dropRows, productAndSkuById, type ArrivalNotice } from '../../world'
import { restoreMaskedNumber } from '../masked-fields'

const { sms, inApp } = arrivalNoticeChannels

export default defineServices({
  /**
   * Returns the ways in which the member wants to be notified when a product is in stock again. The mobile number for
   * text messages is always the member's own.
   */
  'GET /back-product-web/frontapi/productarrivalnotice/imStockAlarm/list': ({ query, member }): NoticeRow[] => {
    if (!member) return []
    const notice = arrivalNotices.find((row) => row.memberId === member.id && row.mpId === Number(query.mpId))
    return [
      { pushType: sms, pushMobile: maskMobile(member.mobile), isAvailable: Number(notice?.bySms ?? false) },
      { pushType: inApp, isAvailable: Number(notice?.inApp ?? false) },
    ]
  },

  'POST /back-product-web/frontapi/productarrivalnotice/imStockAlarm/add': needsLogin(({ body, member }) => {
    const mpId = Number(body.merchantProductId)
    if (!productAndSkuById(mpId)) throw refuse('商品不存在或已下架')
    // Wrapping and flattening accepts a missing list, a single entry or an array alike.
    const pushes = [body.pushList ?? []].flat() as NoticeRow[]
    // `Number` comes before the truth test because the string "0" would otherwise count as true.
    const isRequested = (type: number) => pushes.some((push) => push.pushType === type && !!Number(push.isAvailable))
    const mobile = pushes.find(({ pushType }) => pushType === sms)?.pushMobile
    // The list route sends the number masked, so a client may return it in that form. It is
    // restored before the comparison, and a request without text messages skips this check.
    if (isRequested(sms) && restoreMaskedNumber(mobile, member.mobile) !== member.mobile)
      throw refuse('短信只能发送到您账号绑定的手机号')
    const isSameNotice = (row: ArrivalNotice) => row.memberId === member.id && row.mpId === mpId
    // The old row goes first. If both channels are off, nothing is added afterwards, which cancels
    // the notice.
    dropRows(arrivalNotices, isSameNotice)
    if (isRequested(sms) || isRequested(inApp))
      arrivalNotices.push({ memberId: member.id, mpId, bySms: isRequested(sms), inApp: isRequested(inApp) })
  }),

  'GET /social-web/frontapi/news/template/list': ({ query }): MessageTemplate[] =>
    query.nodeCode === 'ARRIVAL_NOTICE'
      ? [
          { type: 0, canSend: 1 },
          { type: 1, canSend: 1 },
        ]
      : [],
})
