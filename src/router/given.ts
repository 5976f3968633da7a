import type { BankCard } from '@/api/bank-card'
import type { MainPageName } from './pages'
import type { MorePageName } from './more-pages'

declare module '@/kit/pages/page' {
  interface PageTable {
    name: MainPageName | MorePageName
  }
  interface PageGiven {
    MyBankCardDetail: { card?: BankCard }
  }
}
