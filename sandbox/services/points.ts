import { needsLogin, services } from '../service'
import { balanceOf } from '../world'

export default services({
  'GET /membra-web/frontapi/myintegral/account/get': needsLogin(({ member }) => ({
    balanceAmount: balanceOf(member.id, 'points'),
    headPicUrl: member.headPicUrl,
  })),
})
