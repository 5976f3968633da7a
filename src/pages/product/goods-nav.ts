import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { SearchPageType } from '@/api/codes/search'
import type { MpPriceStock } from '@/api/price'
import type { ProductHermesBelt } from '@/api/product'
import { formatTime } from '@/utils/server-time'

interface NavButton {
  /** "goBtn" leads on, "tipBtn" asks for a notice, "startBtn" only tells a time; the others open the SKU sheet. */
  type: string
  text?: string
  /** After the text or, alone, above the note. */
  price?: number | null
  note?: string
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

const momentOf = (time?: string | number | null) => (time ? formatTime(time, 'MM.DD HH:mm:ss') : '')

/** Where the shopper is, the product isn't sold, though there is some. */
export const isOutOfArea = ({ canAreaNotSale, priceAndStock }: Offered) =>
  !!canAreaNotSale && priceAndStock?.stockNum !== 0

function presaleButton({ sku, productHermesBelt }: Offered): Partial<NavButton> {
  const { presell, singleHermesSubType = sku?.hermesSubType, endTime } = productHermesBelt ?? {}
  const isDeposit = singleHermesSubType === HermesType.preSaleDeposit
  const text = isDeposit ? '立即付定金' : '立即购买'
  // How much comes a moment after the price.
  if (sku?.hermesType !== HermesType.preSale || !presell) return { text }
  const note = `${momentOf(presell.depositEndTime || endTime)}结束`
  return isDeposit ? { text, price: presell.deposit, note } : { text, note }
}

/** Where the retailer gives a button none. */
const names: Record<string, string> = { cartBtn: '加入购物车', oneCollage: '一人团', initiateCollage: '发起拼团' }

function groupBuyFace(type: string, { sku }: Offered): Partial<NavButton> {
  if (sku?.hermesType !== HermesType.groupBuy) return {}
  if (type === 'initiateCollage') return { text: '', price: sku?.hermesPrice, note: '发起拼团' }
  return type === 'oneCollage' ? { text: '', price: sku?.salePriceWithTax, note: '一人团' } : {}
}

/** What can be done with the product now: the first obstacle decides. */
export function goodsNavButtons(offered: Offered): NavButton[] {
  const { canSale = true, stockNumType, pageType, sku, priceAndStock, canAddCart, templateVariable } = offered
  if (!canSale) return [{ type: 'goBtn', text: '再逛逛' }]
  if (stockNumType === 2) return [{ type: 'tipBtn', text: '到货通知' }]
  if (pageType === SearchPageType.points) return [{ type: 'buyBtn', text: '立即兑换', disabled: isOutOfArea(offered) }]
  if (sku?.hermesStatus === hermesStatuses.announced) {
    const start = sku?.hermesStartTime ?? priceAndStock?.hermesStartTime
    return [{ type: 'startBtn', text: `${momentOf(start)}开始`, disabled: true }]
  }

  const kind = groups[sku?.hermesType ?? 0] ?? 'promote'
  const buttons = templateVariable?.Groups?.find(({ type }) => type === kind)?.btnGroup ?? []
  const disabled = !!offered.canAreaNotSale
  if (kind === 'presale')
    return [{ type: 'buyBtn', background: buttons[0]?.backgroundColor, disabled, ...presaleButton(offered) }]
  return buttons
    .map(({ type, text, backgroundColor: background }, place): NavButton => {
      const shownType = type || ['cartBtn', 'buyBtn'][place] || 'buyBtn'
      const name = text || names[shownType] || '立即购买'
      return { type: shownType, text: name, background, disabled, ...groupBuyFace(shownType, offered) }
    })
    .filter(({ type }, place) => place || type !== 'cartBtn' || canAddCart)
}
