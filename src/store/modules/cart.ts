import { defineStore } from 'pinia'
import { getCartCount } from '@/api/cart'
import type { Id } from '@/api/types'
import { router } from '@/kit/pages'
import { shownCart } from '@/store/shop'
import { guidActivityPlatform } from '@/utils/platform'

type Fields = Record<string, any>

/** What the add-to-cart sheet is opened with. */
export interface AddCartParams {
  mpId: Id
  skuId?: Id
  /** What the sheet's buttons do: "silence" adds without showing the sheet. */
  action?: 'cart' | 'detail' | 'detailCart' | 'select' | 'confirm' | 'silence'
  /** The promotion that the product is bought in. */
  hermes?: Fields
  combineIds?: Id[]
  childMpId?: Id
  materialIds?: Id[]
  materialGroupList?: Fields[]
  pageType?: Id
  stepperMin?: number
  typeOfProduct?: number
  skuChange?: (sku: Fields) => void
  skuConfirm?: (choice: Fields) => void
  skuReset?: (choice: Fields) => void
  materialChange?: (groups: Fields[], price: number) => void
  combineChange?: (combination: Fields) => void
  close?: (result: Fields) => void
  finally?: () => void
  /** The page instance that asked: only its own sheet opens. */
  pageId?: string
}

export const useCartStore = defineStore('cart', {
  state: () => ({
    show: false,
    params: { mpId: 0, skuId: 0, materialGroupList: [], action: 'cart' } as AddCartParams,
    count: 0,
    /** The cart of community group purchases. */
    count2: 0,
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
    async getCount() {
      const { code, data } = await getCartCount({
        activityPlatform: guidActivityPlatform,
        ...shownCart(),
      })
      if (code === '0') this.setCount(data)
    },
    async getCount2() {
      const { code, data } = await getCartCount({ activityPlatform: guidActivityPlatform, businessType: 2 })
      if (code === '0') this.setCount2(data)
    },
  },
})

/** Opens the add-to-cart sheet of the page on top. */
export function addCart(params: AddCartParams): void {
  const cart = useCartStore()
  cart.setAddParams(params)
  cart.setAddShow(true)
}
