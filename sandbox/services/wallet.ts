import type { WalletSummary } from '@/api/wallet'
import { needsLogin, services } from '../service'
import { bankCardsOf, giftCardsOf, isPickable, isSpendable, pickingCards, usableCoupons } from '../world'

export default services({
  'GET /membra-web/frontapi/mywallet/detail/get': needsLogin(({ member }): WalletSummary => ({
    integration: member.points,
    discountCouponNum: usableCoupons(member.id).length,
    wallet: member.wallet,
    commission: member.commission ?? 0,
    bankCardNum: bankCardsOf(member.id).length,
    interestsNum: 0,
    giftCardNum: giftCardsOf(member.id).filter(isSpendable).length,
    pickingCardNum: pickingCards.filter((card) => card.memberId === member.id && isPickable(card)).length,
  })),
})
