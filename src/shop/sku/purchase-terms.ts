import { businessTypes } from '@/api/codes/cart'
import { HermesType } from '@/api/codes/promotion'
import type { HermesContext, KnownGoods } from '@/api/product'
import type { Id } from '@/api/types'
import { shownCart } from '@/store/shop'
import type { SkuButton } from './use-sku-choice'

/** The kind of the promotion that the page offers the product in, if it does. */
export const contextType = (hermes?: HermesContext) =>
  hermes?.hermesId ? Number(hermes.hermesType) || undefined : undefined

const ownPriced: (number | undefined)[] = [HermesType.groupBuy, HermesType.bargain, HermesType.trial]
/** What such a promotion doesn't offer here, or not any more, is bought as on any other page. */
export const promotionOf = (sku: KnownGoods, hermes?: HermesContext) =>
  ownPriced.includes(contextType(hermes)) && contextType(hermes) !== sku.hermesType ? undefined : hermes

const contextBusinessTypes: Record<number, number> = {
  [HermesType.groupBuy]: businessTypes.groupBuy,
  [HermesType.trial]: businessTypes.trial,
  [HermesType.communityGroup]: businessTypes.communityGroup,
}

/** As what the goods are bought at once. `usual` is how they are bought outside the page's promotion. */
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

/** Into which cart they go. */
export const cartTerms = (hermes?: HermesContext) => ({
  ...(contextType(hermes) === HermesType.communityGroup
    ? { businessType: businessTypes.communityGroup, refId: hermes!.hermesId }
    : shownCart()),
  hermesOrderCode: hermes?.hermesOrderCode,
})
