import { inject, type InjectionKey } from 'vue'
import type { Id } from '@/api/types'

// What a page shares with its blocks. By itself, since the first script needs no rows.

/** The store whose page this is; empty elsewhere. The goods, coupon and live queries carry it. */
export const useParamsStoreId = (): Id => inject('getParamsStoreId', '')

/** What the data blocks of a page showed before it was fetched again, by module. */
export const keptRows: InjectionKey<Map<Id, object[]>> = Symbol('keptRows')

/** Asks for the page again, which keeps in sight what it shows. */
export const reloadPage: InjectionKey<() => unknown> = Symbol('reloadPage')
