import type { Id } from '@/api/types'
import type { BankCardKind } from '@/api/bank-card'
import type { ReviewGoodsQuery } from '@/api/comment'
import type { OrderParcel } from '@/api/my-order'
import type { MyConsultRecord } from '@/api/qa'
import type { MainPageName } from './pages'
import type { MorePageName } from './more-pages'

type AnyPage = MainPageName | MorePageName

interface GiftChoice {
  hermesId: Id
  storeId?: Id
  businessType?: Id
}

/** The row that a form edits; without one it makes a new row. */
export interface EditedRow {
  id?: string
}

/** `soItemId`: the chosen lines, joined by commas. With an `id` it changes what was asked for before. */
export interface ReturnRequest {
  orderCode: string
  soItemId: string
  type: string
  id?: string
  /** One of `shipStatuses`. */
  shipStatus?: string
}

interface SearchScope {
  /** One of `SearchPageType`. */
  pageType?: string
  keyword?: string
  placeholder?: string
  storeId?: string
  promotionId?: string
  /** The purchase of a neighbourhood that a promotion's goods go into. */
  groupId?: Id
  hermesId?: string
  /** The invitation that the shopper follows. */
  hermesOrderCode?: string
}

/** Only stations of this activity; from "share": an invitation, which leads on to its activity. */
interface StationSearch {
  hermesId?: string
  from?: string
  hermesOrderCode?: string
  userId?: string
}

interface PlaceSearch {
  location?: string
  select?: string
  hideBack?: string
  selectedBack?: string
}

interface QuestionThread {
  id: Id
  userIsAnsweredFlag?: number
  // A shared link doesn't know the rest.
  merchantProductId?: Id
  content?: string
  createTime?: string
}

/** The query of the page that asked for the login stands beside, and goes on to the pages of the registration. */
interface LoginRequest {
  /** That page. */
  redirect?: string
  backUrl?: string
  shareCode?: string
  shareName?: string
  shareAgentUserId?: string
  /** What was shared. */
  type?: string
  scene?: string
  makerNum?: string
  loginType?: string
}

/**
 * What the pages that check the member are opened with. All of it, also what only the caller knows, travels on to
 * whoever waits for the check.
 */
export interface IdentityCheck {
  /** The page that opens after the check. */
  name?: AnyPage
  /** The event that is emitted instead. */
  successName?: 'myDestorySuccess' | 'setMyBankCardsuccess'
  scene?: Id
  /** How codes are sent: 3 to a number that needn't be the member's own. */
  type?: Id
  /** The ways to offer, such as "1,3". */
  authType?: string
  /** 2 for a member who is logged out. */
  style?: Id
  // The chosen way:
  title?: string
  /** 1 a code by SMS, 2 by e-mail, 3 the login password. */
  verType?: Id
  /** The masked number or address. */
  value?: string
  /** There is no other way. */
  hiddenOther?: boolean | string
  // For those who wait:
  /** 1: the pay password is changed. */
  hasSet?: Id
  okName?: 'setMyMobileBindSuccess'
  backUrl?: AnyPage
}

/** A product, and how it is sold. */
interface ProductOffer {
  mpId: Id
  /** The only one of a series that is offered. */
  childMpId?: Id
  /** Of a series, the one that is chosen at first. */
  skuId?: Id
  /** 18: it is paid with points. */
  pageType?: Id
  hermesId?: Id
  hermesType?: Id
  hermesSubType?: Id
  hermesOrderCode?: string
}

declare module '@/kit/pages/page' {
  /** What pages are opened with. One that isn't listed takes nothing. */
  interface PageParams {
    WxSharePage: { scene: string }
    Hermes: { hermesId: Id; subType?: Id; businessType?: Id; storeId?: Id; refId?: Id }
    HermesGifts: GiftChoice
    HermesExchange: GiftChoice
    MyBankCardSet: BankCardKind
    MyCommentRepublish: ReviewGoodsQuery
    incomeDetail: { id: Id }
    incomeDetailShare: { id: Id }
    IntegralMall: { id?: string }
    Example: { section?: string }
    ExampleMarketing: {
      type?: string
      id?: string
      /** A mini-game rewards a visit of so many seconds; it names the page in `pageId`. */
      resetTime?: string
      pageId?: string
      fromKey?: string
    }
    ProductDetail: ProductOffer & {
      // Whoever has shared it:
      makerNum?: string
      shareUserId?: Id
      shareCode?: string
      shareName?: string
      scene?: string
    }
    ProductCombo: { storeMpId: Id; hermesId?: Id; comboNum?: Id; subType?: Id; businessType?: Id }
    ProductCommentList: ProductOffer
    ProductConsultList: { mpId: Id }
    ProductConsultDetail: { id: Id; mpId: Id }
    ProductConsultPublish: { mpId: Id }
    /** `areaCode`: of the station, where they are picked up. */
    ProductArrivalNotice: { mpId: Id; areaCode?: Id }
    ProductQaPublish: { mpId: Id }
    ProductQaList: { mpId: Id }
    ProductQaDetail: { id: Id; mpId: Id }
    ProductTrial: { hermesId: Id; mpId?: Id; skuId?: Id }
    selectMaterial: { mpId?: Id; id?: Id; pageType?: Id }
    Search: SearchScope & { isEmpty?: string; name?: string }
    SearchResult: SearchScope & { navCategoryIds?: string; moduleId?: string; cmsPageType?: string; name?: string }
    SearchRank: { placeholder?: string }
    SearchScanResult: { id: string; pageType?: string }
    SearchImgResult: { filePath?: string; pageType?: string }
    SearchActivityList: { keyword?: string }
    ActivityLuckyTurntable: { hermesId?: Id }
    ActivityGoldenEggs: { hermesId?: Id }
    ActivityShakeIt: { hermesId?: Id }
    ActivityScratchCard: { hermesId?: Id }
    HermesCollageDetailShare: { code?: string; hermesId?: Id; share?: boolean }
    HermesCollageDetail: { code?: string; orderCode?: string; money?: Id; isShowGroup?: Id }
    HermesBargainDetail: { hermesId: Id; mpId?: Id }
    HermesInitiateBargaining: { id: Id }
    HermesBargainLink: { id: Id; hermesId?: Id; share?: boolean }
    HermesTrialReportList: { id: Id; mpId: Id; userNickname?: string }
    HermesTrialReportEdit: { id: Id; edit: Id; mpId: Id; userNickname?: string }
    Store: { storeId?: string; scene?: string; pageType?: string }
    StoreProduct: { storeId?: string }
    StoreCategory: { storeId?: string }
    StoreDetail: { storeId: string }
    CouponHelpShare: { hermesId: Id; id?: Id }
    MyCouponHelpSuccess: { shareCode?: string }
    MyLogAction: {
      loginTypeStr?: string
      deviceInfo?: string
      loginTime?: string
      loginAddress?: string
      loginIp?: string
    }
    MyIntegralExchangeDetail: { hermesId: Id }
    MyCouponDetail: { id: Id; isSupportGive?: Id; statusStr?: string; statusType?: string }
    MyCouponReceive: { shareCode?: string }
    MyCouponResult: { success?: Id; shareCode?: string; code?: Id }
    MyDiscountCodeReceive: { shareCode?: string }
    MyDiscountCodeResult: { success?: Id; shareCode?: string; code?: Id }
    MyDestoryAccount: { logoffReason?: string }
    MyDestoryAccountFail: { errorCode?: string }
    UserLogin: LoginRequest
    UserVerification: LoginRequest
    UserRegistration: LoginRequest
    UserOtherRegistration: LoginRequest
    UserBindMobile: LoginRequest
    UserBindOtherMobile: LoginRequest
    UserAuthChoose: IdentityCheck
    UserAuthSms: IdentityCheck
    UserAuthPay: IdentityCheck
    UserPasswordSet: IdentityCheck
    UserPasswordPay: IdentityCheck
    UserPasswordPaySet: IdentityCheck
    MyMobileSet: IdentityCheck
    MyPaySet: { backUrl?: AnyPage; needBack?: Id }
    UserPasswordPaySetConfirm: { backUrl?: AnyPage }
    UserAvatarCropper: { destWidth?: string; rectWidth?: string; fileType?: 'jpg' | 'png' }
    UserRule: { entryTypes?: Id | Id[]; terminal?: Id; platform?: Id; title?: string }
    /** From "confirm": the checkout waits for the one that is chosen, as on the next pages. `chooseId` is ticked. */
    MyAddress: { type?: string; from?: string; chooseId?: Id }
    MyAddressChange: { from?: string; orderCode: string }
    MyAddressSet: EditedRow & { save?: string }
    MyConsignee: { type?: string; from?: string; chooseId?: string }
    MyConsigneeSet: EditedRow
    /** `invoiceTitleType`: what kind a new title begins as. */
    MyInvoiceEdit: EditedRow & { invoiceTitleType?: Id }
    MySizeSet: EditedRow
    Position: PlaceSearch & { redirect?: string }
    PositionChooseCity: PlaceSearch & { redirect?: AnyPage }
    PositionLocation: { select?: string }
    Chicken: { yquserid?: Id }
    OrchardGame: { yquserid?: Id }
    logs: { type?: string; action?: string }
    paihang: { type?: string }
    other: { user_id?: Id }
    infordetail: { id?: Id }
    MyAccountNameSet: { nickname?: string }
    MyAccountSignatureSet: { value?: string }
    /** What is to be paid. */
    OrderConfirmCashier: {
      /** An equity card's is made of its number, the buyer and a suffix, joined by "_". */
      orderCode: string
      /** Shown until the gateway has answered. */
      orderAmount?: Id
      /** An equity card's number. */
      no?: string
      discountAmount?: Id
      /** After a payment page in the browser: which payment to ask for. */
      isH5Pay?: Id
      opayOrderCode?: string
      paymentAmount?: Id
      paymentThirdparty?: string
      payDiscount?: Id
    }
    OrderConfirmPaySuccess: {
      orderCode?: string
      orderAmount?: string
      status?: string
      /** What the provider has taken from the shopper; it may have paid a part itself. */
      paymentAmount?: string
      paymentThirdparty?: string
      payDiscount?: string
    }
    StoreGuideSelectGuide: { storeName?: string; entityId?: Id; guideId?: Id }
    MyInvoiceApply: { orderCode: string }
    MyInvoiceDetail: { orderCode: string; storeId?: Id; storeName?: string; createTime?: string }
    MyBankCardDetail: { id: Id }
    MyPostEdit: { id?: Id }
    MyPostDetail: { id: Id }
    TopicDetail: { id: Id; postId?: Id; topicName?: string }
    TopicSearchResult: { keyword?: string }
    ActivitySearchResult: { keyword?: string }
    ActivityDetail: { id: Id }
    ActivityRegistration: { applyId: Id; id?: Id }
    MyOrderCollectInfo: { orderCode: string }
    MyOrderList: { status?: string; source?: string }
    MyOrderSearch: { source?: string }
    /** All parcels of an order, or a single one. */
    MyOrderExpress: { orderCode: string } | OrderParcel
    MyOrderRider: { orderCode: string; packageCode: string }
    MyOrderCancelResult: { orderCode: string }
    MyOrderFinishResult: { orderCode: string }
    MyOrderHelp: { orderCode: string; type?: string }
    MyOrderDetail: { orderCode: string; back?: string }
    MyOrderMethod: { orderCode: string; soItemId?: string; shipStatus?: string }
    MyOrderProductChoose: { orderCode: string; soItemId?: string }
    MyOrderRefundOnly: ReturnRequest
    MyOrderReturnRefund: ReturnRequest
    MyOrderExchange: ReturnRequest
    MyOrderSellDetail: { id: Id }
    MyOrderSellProgress: { id: Id }
    MyCommentDetail: { id: Id; orderCode?: string }
    Livestream: { liveId: Id }
    LiveSearch: { type?: Id }
    LiveBack: { liveId: Id }
    CommunityGrouponDetail: { keyword?: string; subType?: string } & StationSearch
    CommunityGrouponSearchResult: SearchScope
    CommunityGrouponMySoDetail: { packageCode: string }
    CommunityGrouponCommissionDetail: { id: Id }
    CommunityGrouponMyOrderDetail: { id: Id }
    CommunityGrouponMyExpress: { orderCode?: string }
    MyCaptainApply: { id?: Id }
    CommunityGrouponVerificationDetail: { code?: string }
    MyCommunityAccount: { id?: Id }
    CommunitySearchResult: { keyword?: string; placeholder?: string }
    CommunityMessageSpecial: { categoryCode: string }
    CommunityMessageDetail: { id?: Id }
    MyCamiList: { orderCode?: string; isGift?: Id; isPicking?: Id }
    MyEquityCardDetail: { id: Id }
    MyCooperateIndex: { scene?: string; makerNum?: string }
    MyStation: { hermesId?: string; from?: string }
    MyStationChoose: StationSearch
    MyStationReceiveDetail: { packageCode: string }
    MyDistributionPointGoods: { level?: string; customerType?: string }
    MyDistributionCustomer: { active?: string }
    MyDistributionChannel: { id?: Id }
    MyDistributionChannelNo: { type?: string }
    /** The chat company's page gets all of it. */
    MySobot: { msgTitle?: string; [own: string]: unknown }
    /** The further params belong to that address. */
    webViewIndex: { url?: string; [own: string]: unknown }
    MyNewsCenter: { redirect?: AnyPage }
    MyConsultDetail: { id: Id }
    MyQaDetail: QuestionThread
    MyQaReply: QuestionThread
    MyQaEdit: Pick<MyConsultRecord, 'merchantProductConsultHeaderId' | 'merchantProductId' | 'content' | 'id'>
    MyScanShoppingIndex: { storeId?: Id }
    MyMakerEdit: { makerStatus?: Id }
    MyMakerCustom: { tab?: string }
    MyMakerPoster: { tab?: string }
    MyMakerMember: { id?: Id; shareUserId?: Id; scene?: string }
    Index: { id?: string }
  }
}
