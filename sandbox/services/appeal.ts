import { openEmail, openMobile } from '../identity'
import { refuse, services } from '../service'
import { appeals, dropRows, now } from '../world'

export default services({
  'POST /membra-web/frontapi/member/appeal/add': ({ body }) => {
    const phone = openMobile(body.phone)
    const { weixin = '', qq = '', remarks = '' } = body
    const mobile = body.mobile ? openMobile(body.mobile) : ''
    const email = body.email ? openEmail(body.email) : ''
    if (!mobile && !email && !weixin && !qq) throw refuse('手机号,邮箱,微信号,QQ号必填一项')
    // A new appeal with the same contact number replaces the earlier one, unless the staff has finished that one.
    dropRows(appeals, (appeal) => appeal.phone === phone && !appeal.isDone)
    appeals.unshift({ phone, mobile, email, weixin, qq, remarks, sentAt: now(), isDone: false })
  },
})
