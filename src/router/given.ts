import type { BankCard } from '@/api/bank-card'
import type { OrderHeader, OrderRecord } from '@/api/my-order'
import type { MpPriceStock } from '@/api/price'
import type { ProductConsultRecord } from '@/api/product'
import type { MyConsultRecord } from '@/api/qa'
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
    MyOrderExpress: {
      receiver?: Pick<OrderRecord, 'fullGoodReceiverAddress' | 'goodReceiverName' | 'goodReceiverMobile'>
    }
    MyOrderRider: { rider?: OrderHeader['delivery'] }
    MyBankCardDetail: { card?: BankCard }
    ProductQaDetail: { thread?: ProductConsultRecord }
    ProductConsultDetail: { thread?: ProductConsultRecord }
    MyQaDetail: { thread?: MyConsultRecord }
    MyQaReply: { thread?: MyConsultRecord }
    MyConsultDetail: { thread?: MyConsultRecord }
  }
}
