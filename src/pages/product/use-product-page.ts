import { inject, type InjectionKey } from 'vue'
import type { ProductPage } from './provide-product-page'

export const productPage: InjectionKey<ProductPage> = Symbol('product page')

/** The product page that a block belongs to. */
export const useProductPage = (): ProductPage => inject(productPage)!
