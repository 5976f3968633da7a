import type { ArrivalNotice as NoticeRow } from '@/api/product'
import type { MessageTemplate } from '@/api/message'
import { arrivalNoticeChannels } from '@/api/codes/product'
import { maskMobile } from '../../identity'
import { needsLogin, refuse, services } from '../../service'
import { arrivalNotices, dropRows, goodsOf, type ArrivalNotice } from '../../world'
import { openNumber } from '../secrets'

const { sms, inApp } = arrivalNoticeChannels

export default services({
  /**
   * Returns the ways in which the member wants to be told that a product is in stock again. The number for text
   * messages is always the member's own.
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
    if (!goodsOf(mpId)) throw refuse('商品不存在或已下架')
    const pushes = [body.pushList ?? []].flat() as NoticeRow[]
    const isOn = (type: number) => pushes.some((push) => push.pushType === type && !!Number(push.isAvailable))
    const mobile = pushes.find(({ pushType }) => pushType === sms)?.pushMobile
    if (isOn(sms) && openNumber(mobile, member.mobile) !== member.mobile)
      throw refuse('短信只能发送到您账号绑定的手机号')
    const isSame = (row: ArrivalNotice) => row.memberId === member.id && row.mpId === mpId
    dropRows(arrivalNotices, isSame)
    if (isOn(sms) || isOn(inApp))
      arrivalNotices.push({ memberId: member.id, mpId, bySms: isOn(sms), inApp: isOn(inApp) })
  }),

  'GET /social-web/frontapi/news/template/list': ({ query }): MessageTemplate[] =>
    query.nodeCode === 'ARRIVAL_NOTICE'
      ? [
          { type: 0, canSend: 1 },
          { type: 1, canSend: 1 },
        ]
      : [],
})
