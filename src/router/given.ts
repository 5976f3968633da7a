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

/** Data about a shopper without an account, which the login passes to the registration. */
interface NewMember {
  mobile?: string
  makerNum?: string
  /** The phone's own number, confirmed by its carrier. */
  localNumber?: OperatorToken & { mobile: string }
}

/** Data that the pages of an identity check pass on to each other. */
interface IdentityProof {
  /** Ticket that proves to the server that the check was passed. */
  identification?: string
  /** Mobile number to be checked, if it isn't the member's own. */
  sendMobile?: string
  /** Whether the member has a password for the login. */
  hasPassword?: boolean
}

declare module '@/kit/pages/page' {
  interface PageTable {
    name: MainPageName | MorePageName
  }
  interface PageGiven {
    /** Details of the product that the tapped tile already shows. The product's page renders them at once. */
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
      /**
       * The order as it was before the payment. If the shopper's group purchase was full, the paid order belongs to
       * another group.
       */
      order?: OrderRecord
      /**
       * Whether the order was just paid, or needs no payment in advance. The order's own status may change a little
       * later.
       */
      isSettled?: boolean
    }
    /** The server's message, which says why the account can't be deleted. */
    MyDestoryAccountFail: { message?: string }
    /** State of the member's request for help with the coupon, one of `couponHelpStatuses`. */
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
    /** The address to be edited, as shown in the list. */
    MyAddressSet: { record?: UserAddress }
    MyConsigneeSet: { record?: UserAddress }
    MyInvoiceEdit: { record?: InvoiceTitle }
    MySizeSet: { record?: MemberSize }
    PositionLocation: { city?: ChosenCity }
    /** Token that logs the member into the game. Secret, so it is never in the page's URL. */
    Chicken: { token?: string }
    /** Token that logs the member into the game. Secret, so it is never in the page's URL. */
    OrchardGame: { token?: string }
    /** Number of the card to be added. Secret, so it is never in the page's URL. */
    MyBankCardSet: { bankCardNo?: string }
    /** `hasPassword` is false for a member without a password, who logs in with a code. */
    UserLogin: { mobile?: string; hasPassword?: boolean }
    UserPasswordForget: { mobile?: string }
    UserAuthChoose: IdentityProof
    UserAuthSms: IdentityProof
    UserAuthPay: IdentityProof
    UserPasswordSet: IdentityProof
    UserPasswordPay: IdentityProof
    UserPasswordPaySet: IdentityProof
    UserPasswordPaySetConfirm: IdentityProof & { paymentPassword?: string }
    MyMobileSet: IdentityProof
    UserBindOtherMobile: { my?: boolean }
    UserRegistration: NewMember
    UserOtherRegistration: NewMember
    UserVerification: {
      mobile: string
      type: 'captchasLogin' | 'register'
      parentMakerNum?: string
      /**
       * Whether a code was just sent. False if the number can't get any more codes. The shopper then enters the last
       * one.
       */
      isSent?: boolean
    }
    /** Texts of the page that reports a success, and the page that opens after it. */
    UserSetSuccess: {
      title?: string
      subTxt?: string
      otherTxt?: string
      submitTxt?: string
      /** Name of one of the app's own pictures. */
      icon?: string
      /** Lines of the notice bar, separated by "/". */
      list?: string
      btnWidth?: string
      /** Name of the page that opens next. */
      backUrl: MainPageName | MorePageName
      /** Whether the page waits for a tap. Otherwise it closes after 3 seconds. */
      stopBack?: boolean
      /**
       * Event that is emitted when the page closes. Its listener decides what opens next. If there is none, `backUrl`
       * opens.
       */
      okName?: 'setMyMobileBindSuccess'
      /** Whether the member has a password for the next login. */
      hasPassword?: boolean
    }
  }
}
