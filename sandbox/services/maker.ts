import { checkMakerNum } from '../identity'
import { needsLogin, services } from '../service'
import { memberOf } from '../world'

export default services({
  'GET /agent-web/api/makerApi/getMakerInfoByUserId': needsLogin(({ member }) => ({
    id: member.id,
    makerStatus: member.makerNum ? 3 : 0,
    makerNum: member.makerNum,
    parentMakerNum: member.parentMakerNum,
  })),

  'POST /agent-web/frontapi/checkMakerNum': ({ body }) => {
    const mobile = String(body.makerMobile ?? '')
    checkMakerNum(body.makerNum, mobile)
    return memberOf(mobile)?.parentMakerNum || null
  },
})
