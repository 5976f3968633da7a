import type { BankCard } from '@/api/bank-card'
import type { MpPriceStock } from '@/api/price'
import type { MainPageName } from './pages'
import type { MorePageName } from './more-pages'

declare module '@/kit/pages/page' {
  interface PageTable {
    name: MainPageName | MorePageName
  }
  interface PageGiven {
    /** What the tapped tile shows: the page draws it at once. */
    ProductDetail: Partial<MpPriceStock> & { mpName?: string; picUrl?: string }
    Store: { storeName?: string; logoUrl?: string }
    MyBankCardDetail: { card?: BankCard }
  }
}
