import { businessTypes } from '@/api/codes/cart'
import { HermesType } from '@/api/codes/promotion'
import type { HermesContext, KnownGoods } from '@/api/product'
import type { Id } from '@/api/types'
import { currentCart } from '@/store/shop'
import type { SkuButton } from './use-sku-choice'

/** Returns the type of the promotion in which the page offers the product, or `undefined` if there is none. */
export const promotionTypeOf = (hermes?: HermesContext) =>
  hermes?.hermesId ? Number(hermes.hermesType) || undefined : undefined

const typesWithOwnPrice: (number | undefined)[] = [HermesType.groupBuy, HermesType.bargain, HermesType.trial]
/**
 * Returns the promotion in which a variant is bought, or `undefined` if the group purchase, bargain or trial doesn't
 * include this variant.
 */
export const promotionForVariant = (sku: KnownGoods, hermes?: HermesContext) =>
  typesWithOwnPrice.includes(promotionTypeOf(hermes)) && promotionTypeOf(hermes) !== sku.hermesType ? undefined : hermes

const businessTypeByPromotion: Record<number, number> = {
  [HermesType.groupBuy]: businessTypes.groupBuy,
  [HermesType.trial]: businessTypes.trial,
  [HermesType.communityGroup]: businessTypes.communityGroup,
}

/**
 * Returns the checkout's params for the promotion in which the goods are bought. `defaultBusinessType` is the kind of
 * purchase if no promotion applies.
 */
export function checkoutPromotionParams(
  button: SkuButton,
  defaultBusinessType: number,
  hermesId?: Id | null,
  hermes?: HermesContext,
) {
  const type = promotionTypeOf(hermes)
  const groupOrDefaultType = button === 'initiateCollage' ? businessTypes.groupBuy : defaultBusinessType
  return {
    businessType: businessTypeByPromotion[type ?? 0] ?? groupOrDefaultType,
    mainHermesId: button === 'oneCollage' ? undefined : hermesId,
    groupBuyCode: hermes?.groupBuyCode,
    communityGroupHermesId: type === HermesType.communityGroup ? (hermesId ?? undefined) : undefined,
    hermesOrderCode: hermes?.hermesOrderCode,
    hermesSubType: Number(hermes?.hermesSubType) || undefined,
  }
}

/** Returns the params that say to which cart the goods are added. */
export const cartParamsFor = (hermes?: HermesContext) => ({
  ...(promotionTypeOf(hermes) === HermesType.communityGroup
    ? { businessType: businessTypes.communityGroup, refId: hermes!.hermesId }
    : currentCart()),
  hermesOrderCode: hermes?.hermesOrderCode,
})
