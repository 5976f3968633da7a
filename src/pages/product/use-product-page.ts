import { inject, type InjectionKey } from 'vue'
import type { ProductPage } from './provide-product-page'

export const productPageKey: InjectionKey<ProductPage> = Symbol('product page')

/** Returns the data of the product page on which the calling component is. */
export const useProductPage = (): ProductPage => inject(productPageKey)!
