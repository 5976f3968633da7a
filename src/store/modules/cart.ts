import { defineStore } from 'pinia'
import type { CartInfo } from '@/api/cart'
import { getCartCount, loadedCartCount, type CartKey } from '@/api/cart-count'
import { businessTypes } from '@/api/codes/cart'
import type { CombineItem } from '@/api/price'
import type { HermesContext, KnownGoods, SkuChoice, SpecCombination } from '@/api/product'
import type { Id } from '@/api/types'
import { router } from '@/kit/pages'
import { currentCart } from '@/store/shop'
import { logUnlessRefused } from '@/utils/failures'

/** Settings with which the add-to-cart sheet opens. */
export interface AddCartParams {
  mpId: Id
  /** Id of the variant that is chosen at first. */
  skuId?: Id
  /** Id of the only variant that is offered. */
  childMpId?: Id
  /**
   * - cart: the shopper can put the product into the cart or buy it
   * - detail: the same, and the sheet also shows the delivery address
   * - detailCart: the shopper can only put the product into the cart
   * - confirm: the choice is only passed to `skuConfirm`
   * - select: the same, and the shopper can also reset the choice, which calls `skuReset`
   * - silence: one piece is put into the cart without showing the sheet
   */
  action?: 'cart' | 'detail' | 'detailCart' | 'select' | 'confirm' | 'silence'
  /** Data about the product that the page already shows. The sheet uses them until its own data are loaded. */
  goods?: KnownGoods
  /**
   * Promotion in which the product is bought. With `confirm` and `select`, only a neighbours' purchase is possible. For
   * any other promotion, the button "确定" would buy the product.
   */
  hermes?: HermesContext
  /** Ids (`storeMpId`) of the extras that are chosen at first. */
  materialIds?: Id[]
  /**
   * Extras that are chosen at first, in the form in which `materialChange` passes them. Ignored if `materialIds` is
   * set.
   */
  materialGroupList?: SkuChoice['materialGroupList']
  /** Ids of the parts of a combined product that are chosen at first. */
  combineIds?: Id[]
  /** 18 if the goods are paid with points. */
  pageType?: Id
  /** Id of the live stream that shows the product. This id is noted in the cart and in the order. */
  liveId?: Id
  /** Smallest quantity, with which the sheet also starts. If a promotion limits the quantity, the smallest one is 1. */
  stepperMin?: number
  typeOfProduct?: number
  /**
   * Called when the shopper changes the options, such as the size. `sku` is missing until a whole variant is chosen.
   */
  skuChange?: (sku?: SpecCombination) => void
  skuConfirm?: (choice: SkuChoice) => void
  skuReset?: (choice: SkuChoice) => void
  materialChange?: (groups: SkuChoice['materialGroupList'], price: number) => void
  combineChange?: (parts: CombineItem[]) => void
  /** Called when the sheet closes. `addressChange` says whether the shopper has chosen another place in it. */
  close?: (result: { addressChange?: boolean }) => void
  /** Called when the product is in the cart. With `silence`, also called if it couldn't be added. */
  finally?: () => void
  /** Called when the product is in the cart. */
  added?: () => void
  /** Id of the page that opens the sheet. Each page has its own sheet. */
  pageId?: string
}

/**
 * Returns the number of goods in a cart. If the request fails, returns the last known number. The result is `undefined`
 * if there is none, or if the cart or the login has changed meanwhile. The badge then keeps its number.
 */
async function loadCount(cart: CartKey) {
  await getCartCount(cart).catch((error) => logUnlessRefused('cart count', error))
  return loadedCartCount(cart)
}

export const useCartStore = defineStore('cart', {
  state: () => ({
    show: false,
    params: { mpId: 0, skuId: 0, materialGroupList: [], action: 'cart' } as AddCartParams,
    count: 0,
    /** Number of goods in the cart for neighbours' purchases. */
    count2: 0,
    /** Latest content of each cart, by the cart's kind. A cart's page shows it until the current content has loaded. */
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
    /** Forgets everything about the carts, after a logout. */
    forgetCarts() {
      this.count = 0
      this.count2 = 0
      this.forgetRecords()
    },
    /** Forgets the content of the carts when the login changes, since a guest's cart differs from a member's. */
    forgetRecords() {
      this.records = {}
    },
    async getCount() {
      this.setCount((await loadCount(currentCart())) ?? this.count)
    },
    /** Updates the badge in the tab bar after a moment, so that the page's own requests come first. */
    getCountSoon() {
      setTimeout(() => this.getCount(), 200)
    },
    async getCount2() {
      this.setCount2((await loadCount({ businessType: businessTypes.communityGroup })) ?? this.count2)
    },
  },
})

/** Opens the add-to-cart sheet of the page on top. */
export function addCart(params: AddCartParams): void {
  const cart = useCartStore()
  cart.setAddParams(params)
  cart.setAddShow(true)
}

/**
 * Puts one piece into the cart without showing the sheet. The promise ends with the request, even if the request has
 * failed, or when the page on top is closed, since a closed page reports no result.
 */
export const addOneToCart = (params: AddCartParams) =>
  new Promise<void>((end) => {
    addCart({ ...params, action: 'silence', finally: end })
    router.pages.at(-1)?.on('unload', end)
  })
