import type { PageParams } from '@/kit/pages'

export type CashierParams = PageParams['OrderConfirmCashier']

export const isEquityCard = (orderCode = ''): boolean => orderCode.includes('_')
