import type { WalletSummary } from '@/api/wallet'
import { needsLogin, services } from '../service'
import { balanceOf, bankCardsOf, giftCardsOf, isPickable, isSpendable, pickingCards, usableCoupons } from '../world'

export default services({
  'GET /membra-web/frontapi/mywallet/detail/get': needsLogin(({ member }): WalletSummary => ({
    integration: balanceOf(member.id, 'points'),
    discountCouponNum: usableCoupons(member.id).length,
    wallet: balanceOf(member.id, 'wallet') / 100,
    commission: balanceOf(member.id, 'commission') / 100,
    bankCardNum: bankCardsOf(member.id).length,
    interestsNum: 0,
    giftCardNum: giftCardsOf(member.id).filter(isSpendable).length,
    pickingCardNum: pickingCards.filter((card) => card.memberId === member.id && isPickable(card)).length,
  })),
})
