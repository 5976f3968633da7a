import { businessTypes } from '@/api/codes/cart'
import { HermesType } from '@/api/codes/promotion'
import type { HermesContext, KnownGoods } from '@/api/product'
import type { Id } from '@/api/types'
import { currentCart } from '@/store/shop'
import type { SkuButton } from './use-sku-choice'

/** Returns the type of the promotion in which the page offers the product, or undefined if there is none. */
export const contextType = (hermes?: HermesContext) =>
  hermes?.hermesId ? Number(hermes.hermesType) || undefined : undefined

const ownPriced: (number | undefined)[] = [HermesType.groupBuy, HermesType.bargain, HermesType.trial]
/**
 * Returns the promotion in which a variant is bought. Group purchases, bargains and trials may not include this
 * variant, or not any more. The result is then undefined, and the variant is bought as on any other page.
 */
export const promotionOf = (sku: KnownGoods, hermes?: HermesContext) =>
  ownPriced.includes(contextType(hermes)) && contextType(hermes) !== sku.hermesType ? undefined : hermes

const contextBusinessTypes: Record<number, number> = {
  [HermesType.groupBuy]: businessTypes.groupBuy,
  [HermesType.trial]: businessTypes.trial,
  [HermesType.communityGroup]: businessTypes.communityGroup,
}

/**
 * Returns the checkout's params for the promotion in which the goods are bought. `usual` is the kind of purchase if no
 * promotion applies.
 */
export function purchaseTerms(button: SkuButton, usual: number, hermesId?: Id | null, hermes?: HermesContext) {
  const type = contextType(hermes)
  const started = button === 'initiateCollage' ? businessTypes.groupBuy : usual
  return {
    businessType: contextBusinessTypes[type ?? 0] ?? started,
    mainHermesId: button === 'oneCollage' ? undefined : hermesId,
    groupBuyCode: hermes?.groupBuyCode,
    communityGroupHermesId: type === HermesType.communityGroup ? (hermesId ?? undefined) : undefined,
    hermesOrderCode: hermes?.hermesOrderCode,
    hermesSubType: Number(hermes?.hermesSubType) || undefined,
  }
}

/** Returns the params for the cart that the goods are added to. */
export const cartTerms = (hermes?: HermesContext) => ({
  ...(contextType(hermes) === HermesType.communityGroup
    ? { businessType: businessTypes.communityGroup, refId: hermes!.hermesId }
    : currentCart()),
  hermesOrderCode: hermes?.hermesOrderCode,
})
