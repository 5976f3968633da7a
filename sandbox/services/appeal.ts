import { decryptEmail, decryptMobile } from '../identity'
import { refuse, defineServices } from '../service'
import { accountAppeals, dropRows, now } from '../world'

export default defineServices({
  'POST /membra-web/frontapi/member/appeal/add': ({ body }) => {
    const phone = decryptMobile(body.phone)
    const { weixin = '', qq = '', remarks = '' } = body
    const mobile = body.mobile ? decryptMobile(body.mobile) : ''
    const email = body.email ? decryptEmail(body.email) : ''
    if (!mobile && !email && !weixin && !qq) throw refuse('手机号,邮箱,微信号,QQ号必填一项')
    // A new appeal with the same contact number replaces the earlier one, unless the staff has already dealt with it.
    dropRows(accountAppeals, (appeal) => appeal.phone === phone && !appeal.isDone)
    accountAppeals.unshift({ phone, mobile, email, weixin, qq, remarks, sentAt: now(), isDone: false })
  },
})
