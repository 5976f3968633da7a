/*
 * Types the payment page's params, and recognises an equity card order by an underscore in its
 * code.
 */
import type { PageParams } from '@/kit/pages'

export type CashierParams = PageParams['OrderConfirmCashier']

export const isEquityCardOrder = (orderCode = ''): boolean => orderCode.includes('_')
