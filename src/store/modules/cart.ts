import { defineStore } from 'pinia'
import type { CartInfo } from '@/api/cart'
import { getCartCount, type CartKey } from '@/api/cart-count'
import { businessTypes } from '@/api/codes/cart'
import type { CombineItem } from '@/api/price'
import type { HermesContext, KnownGoods, SkuChoice, SpecCombination } from '@/api/product'
import type { Id } from '@/api/types'
import { router } from '@/kit/pages'
import { shownCart } from '@/store/shop'
import { noteFailure } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'

/** What the add-to-cart sheet is opened with. */
export interface AddCartParams {
  mpId: Id
  /** Chosen when the sheet opens. */
  skuId?: Id
  /** The only SKU of the series that is offered. */
  childMpId?: Id
  /**
   * "detail" also shows where it is sent to. "select" and "confirm" only hand the choice back, "silence" adds one piece
   * without showing the sheet.
   */
  action?: 'cart' | 'detail' | 'detailCart' | 'select' | 'confirm' | 'silence'
  /** What the page shows of the product already: the sheet opens with it. */
  goods?: KnownGoods
  /** The promotion that the product is bought in. */
  hermes?: HermesContext
  /** Chosen extras, by their `storeMpId` or as `materialChange` has told them. */
  materialIds?: Id[]
  materialGroupList?: SkuChoice['materialGroupList']
  /** The chosen parts of a combined product. */
  combineIds?: Id[]
  /** 18 where goods are paid with points. */
  pageType?: Id
  /** The live that the product is seen in: cart line and order say so. */
  liveId?: Id
  /** The quantity that the sheet starts with, and the least. */
  stepperMin?: number
  typeOfProduct?: number
  /** Nothing when the chosen values are no whole SKU. */
  skuChange?: (sku?: SpecCombination) => void
  skuConfirm?: (choice: SkuChoice) => void
  skuReset?: (choice: SkuChoice) => void
  materialChange?: (groups: SkuChoice['materialGroupList'], price: number) => void
  combineChange?: (parts: CombineItem[]) => void
  /** `addressChange`: the shopper now shops in another place. */
  close?: (result: { addressChange?: boolean }) => void
  finally?: () => void
  /** It lies in the cart now. */
  added?: () => void
  /** The page instance that asked: only its own sheet opens. */
  pageId?: string
}

/** Nobody waits for it: on a failure the badge stays as it is, and so it does when the cart was somebody else's. */
function countOf(cart: CartKey) {
  const login = minCache.get('ut')
  return getCartCount(cart).then(
    ({ data }) => (minCache.get('ut') === login ? data : undefined),
    (error) => noteFailure('cart count', error),
  )
}

export const useCartStore = defineStore('cart', {
  state: () => ({
    show: false,
    params: { mpId: 0, skuId: 0, materialGroupList: [], action: 'cart' } as AddCartParams,
    count: 0,
    /** The cart of community group purchases. */
    count2: 0,
    /** The carts as they were last shown, by their kinds: a page that opens one starts with it. */
    records: {} as Record<string, CartInfo>,
  }),
  actions: {
    setAddParams(params: Partial<AddCartParams>) {
      this.params = { mpId: 0, action: 'cart', pageId: router.pages.at(-1)?.id, ...params }
    },
    setAddShow(isShown: boolean) {
      this.show = isShown
    },
    setCount(count: number) {
      this.count = count
    },
    setCount2(count: number) {
      this.count2 = count
    },
    /** All that is the member's. */
    forget() {
      this.count = 0
      this.count2 = 0
      this.forgetRecords()
    },
    /** A guest's cart tells nothing of the member's. */
    forgetRecords() {
      this.records = {}
    },
    async getCount() {
      this.setCount((await countOf(shownCart())) ?? this.count)
    },
    /** For the tab bar: what the page itself asks comes first. */
    getCountSoon() {
      setTimeout(() => this.getCount(), 200)
    },
    async getCount2() {
      this.setCount2((await countOf({ businessType: businessTypes.communityGroup })) ?? this.count2)
    },
  },
})

/** Opens the add-to-cart sheet of the page on top. */
export function addCart(params: AddCartParams): void {
  const cart = useCartStore()
  cart.setAddParams(params)
  cart.setAddShow(true)
}
