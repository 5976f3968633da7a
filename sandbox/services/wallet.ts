import type { WalletSummary } from '@/api/wallet'
import { needsLogin, services } from '../service'
import { bankCardsOf, usableCoupons } from '../world'

export default services({
  'GET /membra-web/frontapi/mywallet/detail/get': needsLogin(({ member }): WalletSummary => ({
    integration: member.points,
    discountCouponNum: usableCoupons(member.id).length,
    wallet: member.wallet,
    commission: 0,
    bankCardNum: bankCardsOf(member.id).length,
    interestsNum: 0,
    giftCardNum: 0,
    pickingCardNum: 0,
  })),
})
