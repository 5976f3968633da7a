import { HermesType } from '@/api/codes/promotion'
import { SearchPageType } from '@/api/codes/search'
import type { MpPriceStock } from '@/api/price'
import type { ProductHermesBelt } from '@/api/product'
import { promotionButtonCaption, promotionStartText, type ButtonCaption } from '@/shop/product/product-promotion'

interface NavButton extends ButtonCaption {
  /**
   * Action of the button. "goBtn" opens the home page, "tipBtn" the form for a notice when the product is in stock
   * again. "startBtn" only shows a start time. All others open the popup for choosing a variant.
   */
  type: string
  background?: string
  disabled?: boolean
}

export interface GoodsNavSettings {
  /** Icons of the bar. `pagePath` 1: store, 2: customer service, 3: cart. */
  list?: { pagePath: number | string; iconPath: string; text: string }[]
  /**
   * Buttons for each kind of promotion, such as "seckill". If a button has no `type`, the first is "cartBtn" and any
   * other "buyBtn". A presale always has a single button, which takes only its colour from here.
   */
  Groups?: { type: string; btnGroup: { type?: string; text?: string; backgroundColor?: string }[] }[]
}

export interface ButtonConditions {
  templateVariable?: GoodsNavSettings
  canSale?: boolean | number
  /** State of the stock. 2: sold out. If a variant is chosen, this is the variant's stock. */
  stockNumType?: number
  canAreaNotSale?: boolean | number
  /** Type of the page, one of `SearchPageType`. 18: the product is paid with points. */
  pageType?: number
  canAddCart?: boolean | number
  priceAndStock?: Partial<MpPriceStock>
  sku?: Partial<MpPriceStock>
  productHermesBelt?: ProductHermesBelt | null
}

const buttonGroupNames: Record<number, string> = {
  [HermesType.preSale]: 'presale',
  [HermesType.plainPreSale]: 'presale',
  [HermesType.discount]: 'discount',
  [HermesType.seckill]: 'seckill',
  [HermesType.groupBuy]: 'collage',
  [HermesType.otherGroupBuy]: 'collage',
}

/**
 * Whether the product isn't sold in the area of the delivery address or pickup station. False if the product is sold
 * out anyway.
 */
export const isOutOfArea = ({ canAreaNotSale, priceAndStock }: ButtonConditions) =>
  !!canAreaNotSale && priceAndStock?.stockNum !== 0

/** Texts of the buttons, unless the retailer has set others. */
const defaultTexts: Record<string, string> = {
  cartBtn: '加入购物车',
  oneCollage: '一人团',
  initiateCollage: '发起拼团',
}

/**
 * Returns the buttons for buying the product, or the button that replaces them. If there are several reasons why the
 * product can't be bought, the first decides.
 */
export function purchaseButtonsFor(conditions: ButtonConditions): NavButton[] {
  const { canSale = true, stockNumType, pageType, sku, priceAndStock, canAddCart, templateVariable } = conditions
  if (!canSale) return [{ type: 'goBtn', text: '再逛逛' }]
  if (stockNumType === 2) return [{ type: 'tipBtn', text: '到货通知' }]
  if (pageType === SearchPageType.points)
    return [{ type: 'buyBtn', text: '立即兑换', disabled: isOutOfArea(conditions) }]
  const start = promotionStartText(sku, priceAndStock)
  if (start) return [{ type: 'startBtn', text: start, disabled: true }]

  const groupName = buttonGroupNames[sku?.hermesType ?? 0] ?? 'promote'
  const buttons = templateVariable?.Groups?.find(({ type }) => type === groupName)?.btnGroup ?? []
  const disabled = !!conditions.canAreaNotSale
  const captionOf = (type: string, text: string) =>
    promotionButtonCaption(type, sku, conditions.productHermesBelt) ?? { text }
  if (groupName === 'presale') {
    const background = buttons[0]?.backgroundColor
    return [{ type: 'buyBtn', background, disabled, ...captionOf('buyBtn', '立即购买') }]
  }
  return buttons
    .map(({ type, text, backgroundColor: background }, index): NavButton => {
      const shownType = type || ['cartBtn', 'buyBtn'][index] || 'buyBtn'
      const caption = captionOf(shownType, text || defaultTexts[shownType] || '立即购买')
      return { type: shownType, background, disabled, ...caption }
    })
    .filter(({ type }, index) => index || type !== 'cartBtn' || canAddCart)
}
