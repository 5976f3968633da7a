import { inject, type InjectionKey } from 'vue'
import type { Id } from '@/api/types'

// Data that a page shares with its blocks. They have a file of their own, since the script that loads at the app's
// start needs them, but not the code in `block-rows.ts`.

/**
 * Returns the id of the store to which the page belongs, or "" for other pages. Requests for goods, coupons and live
 * rooms include this id.
 */
export const usePageStoreId = (): Id => inject('getParamsStoreId', '')

/**
 * Data that the page's blocks showed before the page was reloaded, such as each block's rows under its module id. They
 * stay visible until the new data have loaded.
 */
export const rowsBeforeReloadKey: InjectionKey<Map<Id, object[]>> = Symbol('keptRows')

/** Reloads the page. Its current content stays visible meanwhile. */
export const reloadPageKey: InjectionKey<() => unknown> = Symbol('reloadPage')
