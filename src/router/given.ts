import type { BankCard } from '@/api/bank-card'
import type { InvoiceTitle } from '@/api/invoice-title'
import type { OperatorToken } from '@/api/login'
import type { UserAddress } from '@/api/address'
import type { Coupon } from '@/api/coupon'
import type { OrderHeader, OrderRecord } from '@/api/my-order'
import type { MpPriceStock } from '@/api/price'
import type { ProductConsultRecord } from '@/api/product'
import type { PostInfo } from '@/api/post'
import type { MyConsultRecord } from '@/api/qa'
import type { MemberSize } from '@/api/size'
import type { ChosenCity } from '@/api/types'
import type { MainPageName } from './pages'
import type { MorePageName } from './more-pages'

/** What the login already knows of whoever has no account yet. */
interface NewMember {
  mobile?: string
  makerNum?: string
  /** The phone's own number, vouched for by its carrier. */
  localNumber?: OperatorToken & { mobile: string }
}

/** Goes with the member through the pages that check who they are. */
interface Proof {
  /** The ticket that the check has given. */
  identification?: string
  /** The number to be checked, if it isn't the member's own. */
  sendMobile?: string
  /** The member can log in with one. */
  hasPassword?: boolean
}

declare module '@/kit/pages/page' {
  interface PageTable {
    name: MainPageName | MorePageName
  }
  interface PageGiven {
    /** What the tapped tile shows: the page draws it at once. */
    ProductDetail: Partial<MpPriceStock> & { mpName?: string; picUrl?: string }
    MyPostDetail: { post?: PostInfo & { price?: MpPriceStock } }
    Livestream: { title?: string; coverImg?: string }
    LiveBack: { title?: string; coverImg?: string }
    Store: { storeName?: string; logoUrl?: string }
    MyOrderExpress: {
      receiver?: Pick<OrderRecord, 'fullGoodReceiverAddress' | 'goodReceiverName' | 'goodReceiverMobile'>
    }
    MyOrderRider: { rider?: OrderHeader['delivery'] }
    OrderConfirmPaySuccess: {
      /** As it was before it was paid: it may have been for another group of friends. */
      order?: OrderRecord
      /** It was just paid, or ordered where nothing is paid in advance. The order itself may learn it later. */
      isSettled?: boolean
    }
    /** In the server's words: why, or why not. */
    MyDestoryAccountFail: { message?: string }
    /** What has become of it. */
    CouponHelpShare: { status?: number }
    MyIntegralExchangeDetail: { coupon?: Coupon }
    MyCouponResult: { msg?: string }
    MyDiscountCodeResult: { msg?: string }
    MyBankCardDetail: { card?: BankCard }
    ProductQaDetail: { thread?: ProductConsultRecord }
    ProductConsultDetail: { thread?: ProductConsultRecord }
    MyQaDetail: { thread?: MyConsultRecord }
    MyQaReply: { thread?: MyConsultRecord }
    MyConsultDetail: { thread?: MyConsultRecord }
    /** The row that is to be edited. */
    MyAddressSet: { record?: UserAddress }
    MyConsigneeSet: { record?: UserAddress }
    MyInvoiceEdit: { record?: InvoiceTitle }
    MySizeSet: { record?: MemberSize }
    PositionLocation: { city?: ChosenCity }
    /** Secrets, which stand in no address. */
    Chicken: { token?: string }
    OrchardGame: { token?: string }
    MyBankCardSet: { bankCardNo?: string }
    /** Who has no password begins with the code. */
    UserLogin: { mobile?: string; hasPassword?: boolean }
    UserPasswordForget: { mobile?: string }
    UserAuthChoose: Proof
    UserAuthSms: Proof
    UserAuthPay: Proof
    UserPasswordSet: Proof
    UserPasswordPay: Proof
    UserPasswordPaySet: Proof
    UserPasswordPaySetConfirm: Proof & { paymentPassword?: string }
    MyMobileSet: Proof
    UserBindOtherMobile: { my?: boolean }
    UserRegistration: NewMember
    UserOtherRegistration: NewMember
    UserVerification: {
      mobile: string
      type: 'captchasLogin' | 'register'
      parentMakerNum?: string
      /** A code is on its way. */
      isSent?: boolean
    }
    /** Told by the page that has finished something. */
    UserSetSuccess: {
      title?: string
      subTxt?: string
      otherTxt?: string
      submitTxt?: string
      /** The name of a picture of ours. */
      icon?: string
      /** Lines for the notice bar, with "/" between them. */
      list?: string
      btnWidth?: string
      /** The page that opens next. */
      backUrl: MainPageName | MorePageName
      /** The page waits for the shopper. */
      stopBack?: boolean
      /** Whoever listens to this event leads on from here. */
      okName?: 'setMyMobileBindSuccess'
      /** For the login that follows. */
      hasPassword?: boolean
    }
  }
}
