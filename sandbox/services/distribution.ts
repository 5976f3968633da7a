import type { ProductCommission } from '@/api/distribution'
import { needsLogin, services } from '../service'
import { commissionOf, goodsOf, toCents } from '../world'

export default services({
  'POST /membra-web/userAccount/getCommissionAccount': needsLogin(({ member }) => ({
    isCommission: !!member.makerNum,
    balanceAmount: 0,
    cumulateAmount: 0,
    cashedOutAmount: 0,
    freezenAmount: 0,
    headPicUrl: member.headPicUrl,
    nickname: member.nickname,
  })),

  // In percent of the price.
  'POST /agent-web/api/distributionProductApi/estimateProductCommission': ({
    body,
  }): ProductCommission & { flag: boolean } => {
    const product = goodsOf(body.mpId)?.product
    return { flag: !!product, primarySaleCom: product ? toCents(commissionOf(product) * 100) : 0 }
  },
})
