import { needsLogin, services } from '../service'

export default services({
  'POST /membra-web/userAccount/getCommissionAccount': needsLogin(({ member }) => ({
    isCommission: false,
    balanceAmount: 0,
    cumulateAmount: 0,
    cashedOutAmount: 0,
    freezenAmount: 0,
    headPicUrl: member.headPicUrl,
    nickname: member.nickname,
  })),
})
