/*
 * Supplies the display settings for the tiles of search results. Those for goods are built on each
 * call from a shared base and a few fields that depend on the page and the model, while those for
 * stores are one constant object.
 */
import { SearchPageType } from '@/api/codes/search'
import type { GoodsSettings } from '@/shop/goods/goods-settings'
import type { StoreSettings } from '@/shop/store/use-store-style'

/**
 * Settings for goods that a search has found. These goods are shown with the same tiles as on pages that the retailer
 * lays out.
 */
const commonGoodsSettings: GoodsSettings = {
  showName: true,
  showSalesNum: true,
  showMerchantLogo: true,
  showBuyButton: true,
  showPrice: true,
  showComment: true,
  showCorner: true,
  hermesPrice: true,
  hermesTag: true,
  startPrice: true,
  distributionPrice: true,
  awayFrom: true,
  distributionTime: true,
  showDelivery: true,
  showSellOut: true,
  goodsStyle: 1,
  goodsBorderRadius: 16,
  imgBorderRadiusStyle: 3,
  imgBorderRadius: 8,
  lineNum: 2,
  buyButtonStyle: 'add-cart',
  type: 3,
}

/**
 * Fields after the spread win over the base. Model 1 gives style 2, any other model style 1.
 * Exactly one of `showHermesLabel` and `showLinePrice` is on: the line price for points, the label
 * elsewhere.
 */
export const goodsSettingsFor = (pageType: number, model: number): GoodsSettings => ({
  ...commonGoodsSettings,
  style: model === 1 ? 2 : 1,
  showHermesLabel: pageType !== SearchPageType.points,
  showLinePrice: pageType === SearchPageType.points,
  showMerchant: pageType !== SearchPageType.storeGoods,
})

export const storeSettings: StoreSettings = {
  logoRadius: 8,
  picRadius: 8,
  shopRadius: 16,
  textStyle: 2,
  enterShop: true,
  showHermesLabel: true,
  score: true,
  follow: true,
  startPrice: true,
  distributionPrice: true,
  showPrice: true,
  distance: true,
  distributionTime: true,
}
