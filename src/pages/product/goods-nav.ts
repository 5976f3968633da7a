import { HermesType } from '@/api/codes/promotion'
import { SearchPageType } from '@/api/codes/search'
import type { MpPriceStock } from '@/api/price'
import type { ProductHermesBelt } from '@/api/product'
import { promotionCaption, startText, type Caption } from '@/shop/product/product-promotion'

interface NavButton extends Caption {
  /** "goBtn" leads on, "tipBtn" asks for a notice, "startBtn" only tells a time; the others open the SKU sheet. */
  type: string
  background?: string
  disabled?: boolean
}

export interface GoodsNavSettings {
  /** `pagePath` 1 the store, 2 the customer service, 3 the cart. */
  list?: { pagePath: number | string; iconPath: string; text: string }[]
  /** The buttons of each kind of promotion; the first puts into the cart and the second buys, unless `type` says else. */
  Groups?: { type: string; btnGroup: { type?: string; text?: string; backgroundColor?: string }[] }[]
}

export interface Offered {
  templateVariable?: GoodsNavSettings
  canSale?: boolean | number
  /** 2: sold out. */
  stockNumType?: number
  canAreaNotSale?: boolean | number
  /** 18 where goods are paid with points. */
  pageType?: number
  canAddCart?: boolean | number
  priceAndStock?: Partial<MpPriceStock>
  sku?: Partial<MpPriceStock>
  productHermesBelt?: ProductHermesBelt | null
}

const groups: Record<number, string> = {
  [HermesType.preSale]: 'presale',
  [HermesType.plainPreSale]: 'presale',
  [HermesType.discount]: 'discount',
  [HermesType.seckill]: 'seckill',
  [HermesType.groupBuy]: 'collage',
  [HermesType.otherGroupBuy]: 'collage',
}

/** Where the shopper is, the product isn't sold, though there is some. */
export const isOutOfArea = ({ canAreaNotSale, priceAndStock }: Offered) =>
  !!canAreaNotSale && priceAndStock?.stockNum !== 0

/** Where the retailer gives a button none. */
const names: Record<string, string> = { cartBtn: '加入购物车', oneCollage: '一人团', initiateCollage: '发起拼团' }

/** What can be done with the product now: the first obstacle decides. */
export function goodsNavButtons(offered: Offered): NavButton[] {
  const { canSale = true, stockNumType, pageType, sku, priceAndStock, canAddCart, templateVariable } = offered
  if (!canSale) return [{ type: 'goBtn', text: '再逛逛' }]
  if (stockNumType === 2) return [{ type: 'tipBtn', text: '到货通知' }]
  if (pageType === SearchPageType.points) return [{ type: 'buyBtn', text: '立即兑换', disabled: isOutOfArea(offered) }]
  const start = startText(sku, priceAndStock)
  if (start) return [{ type: 'startBtn', text: start, disabled: true }]

  const kind = groups[sku?.hermesType ?? 0] ?? 'promote'
  const buttons = templateVariable?.Groups?.find(({ type }) => type === kind)?.btnGroup ?? []
  const disabled = !!offered.canAreaNotSale
  const captionOf = (type: string, text: string) => promotionCaption(type, sku, offered.productHermesBelt) ?? { text }
  if (kind === 'presale') {
    const background = buttons[0]?.backgroundColor
    return [{ type: 'buyBtn', background, disabled, ...captionOf('buyBtn', '立即购买') }]
  }
  return buttons
    .map(({ type, text, backgroundColor: background }, place): NavButton => {
      const shownType = type || ['cartBtn', 'buyBtn'][place] || 'buyBtn'
      const caption = captionOf(shownType, text || names[shownType] || '立即购买')
      return { type: shownType, background, disabled, ...caption }
    })
    .filter(({ type }, place) => place || type !== 'cartBtn' || canAddCart)
}
