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

/** Parameters of a form that edits a record. Without an `id`, the form creates a new one. */
export interface EditedRow {
  id?: string
}

/** Parameters of the forms for refunds, returns and exchanges. */
export interface ReturnRequest {
  orderCode: string
  /** Ids of the chosen order lines, joined by commas. */
  soItemId: string
  type: string
  /** Id of the return that the form changes. If missing, the form requests a new return. */
  id?: string
  /** Whether the goods were already sent, one of `shipStatuses`. */
  shipStatus?: string
}

interface SearchScope {
  /** Kind of the search, one of `SearchPageType`. */
  pageType?: string
  keyword?: string
  placeholder?: string
  storeId?: string
  promotionId?: string
  /** Id of the neighbours' purchase in which the promotion's goods are bought. */
  groupId?: Id
  hermesId?: string
  /** Code of the captain's group to which the shopper was invited. The shopper's purchases count for this group. */
  hermesOrderCode?: string
}

/** Parameters for the choice of a pickup station. */
interface StationSearch {
  /** Id of the neighbours' purchase. Only the stations that take part in it are shown. */
  hermesId?: string
  /** "share" if the shopper follows an invitation. The page of the neighbours' purchase then opens after the choice. */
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
  // Shared links contain only the id. The fields below come from the list of questions.
  userIsAnsweredFlag?: number
  merchantProductId?: Id
  content?: string
  createTime?: string
}

/**
 * Parameters of the login and registration pages. They also contain the query of the page that needs the login, and are
 * passed on from one of these pages to the next.
 */
interface LoginRequest {
  /** Name of the page that needs the login, and opens after it. */
  redirect?: string
  backUrl?: string
  shareCode?: string
  shareName?: string
  shareAgentUserId?: string
  /** Kind of the shared link by which the shopper came, one of `ShareBizType`. */
  type?: string
  scene?: string
  makerNum?: string
  loginType?: string
}

/**
 * Parameters of the pages that check a member's identity. After the check, all of them are passed on to the next page
 * or to the event's listener, including those that only the caller knows.
 */
export interface IdentityCheck {
  /** Name of the page that opens after the identity check. */
  name?: AnyPage
  /** Event that is emitted after the check instead of opening a page. */
  successName?: 'myDestorySuccess' | 'setMyBankCardsuccess'
  scene?: Id
  /**
   * Receiver of the code: 1 for the member's own mobile number, 2 for their own e-mail address, 3 for a mobile number
   * that may belong to somebody else.
   */
  type?: Id
  /** Kinds of checks to offer, such as "1,3". The numbers are those of `verificationWays`. */
  authType?: string
  /** 2 if the member isn't logged in, as after a forgotten password. */
  style?: Id
  // The fields below describe the chosen check.
  title?: string
  /** Kind of the check: 1 for a code by SMS, 2 for a code by e-mail, 3 for the login password. */
  verType?: Id
  /** Masked mobile number or e-mail address. */
  value?: string
  /** Whether this is the only kind of check that the member can choose. */
  hiddenOther?: boolean | string
  // The fields below are for the page that opens after the check.
  /** 1 if the member changes the pay password. Otherwise, they set their first one. */
  hasSet?: Id
  okName?: 'setMyMobileBindSuccess'
  backUrl?: AnyPage
}

/** Product, with the promotion in which it is sold. */
interface ProductOffer {
  mpId: Id
  /** Id of the only variant that is offered. */
  childMpId?: Id
  /** Id of the variant that is chosen at first. */
  skuId?: Id
  /** 18 if the product is paid with points. */
  pageType?: Id
  hermesId?: Id
  hermesType?: Id
  hermesSubType?: Id
  hermesOrderCode?: string
}

declare module '@/kit/pages/page' {
  /**
   * Parameters that a page accepts from other pages of the app, by the page's name. Unlisted pages accept none, but
   * some, such as `OrderConfirm`, read parameters from the link that opens them.
   */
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
      /** Number of seconds for which the shopper should stay, if a mini-game rewards the visit. */
      resetTime?: string
      /** Id of the page, if a mini-game has opened it. */
      pageId?: string
      /** Name of the setting by which the mini-game rewards the visit. */
      fromKey?: string
    }
    ProductDetail: ProductOffer & {
      // The fields below are about the person who has shared the product.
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
    /** `areaCode` is the region of the pickup station, if the goods are picked up. */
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
    /**
     * `from` says which form waits for the chosen address: "confirm" means the checkout, and "invoice" the form for an
     * invoice. `chooseId` is the id of the ticked address.
     */
    MyAddress: { type?: string; from?: string; chooseId?: Id }
    MyAddressChange: { from?: string; orderCode: string }
    MyAddressSet: EditedRow & { save?: string }
    /** `from` is "confirm" if the checkout waits for the chosen pickup contact. */
    MyConsignee: { type?: string; from?: string; chooseId?: string }
    MyConsigneeSet: EditedRow
    /** `invoiceTitleType` is the kind that is preselected for a new invoice title. */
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
    /** Parameters of the page on which the shopper pays for an order or an equity card. */
    OrderConfirmCashier: {
      /**
       * Code of the order. For an equity card it consists of the card's number, the buyer's id and a suffix, joined by
       * "_".
       */
      orderCode: string
      /** Amount that is shown until the payment service has responded. */
      orderAmount?: Id
      /** Number of the equity card, if the payment is for one. */
      no?: string
      discountAmount?: Id
      /** Set if the shopper comes back from a payment page in the browser. The app then asks whether they have paid. */
      isH5Pay?: Id
      /**
       * Code of a payment that was begun earlier, such as on a payment page in the browser, or before the phone closed
       * the app.
       */
      opayOrderCode?: string
      paymentAmount?: Id
      paymentThirdparty?: string
      payDiscount?: Id
    }
    OrderConfirmPaySuccess: {
      orderCode?: string
      orderAmount?: string
      status?: string
      /** Amount in yuan that the shopper has paid, after the payment channel's discount. */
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
    /** Shows all parcels of an order, or a single parcel. */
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
    /** `from` is "confirm" if the checkout waits for the chosen pickup station. */
    MyStation: { hermesId?: string; from?: string }
    MyStationChoose: StationSearch
    MyStationReceiveDetail: { packageCode: string }
    MyDistributionPointGoods: { level?: string; customerType?: string }
    MyDistributionCustomer: { active?: string }
    MyDistributionChannel: { id?: Id }
    MyDistributionChannelNo: { type?: string }
    /** All parameters are added to the URL of the chat's web page. */
    MySobot: { msgTitle?: string; [own: string]: unknown }
    /** All parameters except `url` are added to the URL of the web page. */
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
