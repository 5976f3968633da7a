import type { Id } from '@/api/types'
import type { BankCardKind } from '@/api/bank-card'
import type { ReviewGoodsQuery } from '@/api/comment'
import type { MainPageName } from './pages'
import type { MorePageName } from './more-pages'

interface GiftChoice {
  hermesId: Id
  storeId?: Id
  businessType?: Id
}

declare module '@/kit/pages/page' {
  /** What pages are opened with. Those that take or hand on the whole query of another page aren't listed. */
  interface PageParams {
    Hermes: { hermesId: Id; subType?: Id; businessType?: Id; storeId?: Id; refId?: Id }
    HermesGifts: GiftChoice
    HermesExchange: GiftChoice
    MyBankCardSet: BankCardKind
    MyCommentRepublish: ReviewGoodsQuery
    incomeDetail: { id: Id }
    incomeDetailShare: { id: Id }
    IntegralMall: { id?: string }
    Example: { section?: string }
    ProductCombo: { storeMpId: Id; hermesId?: Id; comboNum?: Id; subType?: Id; businessType?: Id }
    ProductCommentList: { mpId: Id }
    ProductConsultList: { mpId: Id }
    ProductConsultDetail: { id: Id; mpId: Id }
    ProductConsultPublish: { mpId: Id }
    ProductArrivalNotice: { mpId: Id }
    ProductQaPublish: { mpId: Id }
    ProductQaList: { mpId: Id }
    ProductQaDetail: { id: Id; mpId: Id }
    ProductTrial: { hermesId: Id; mpId?: Id }
    selectMaterial: { mpId?: Id; id?: Id; pageType?: Id }
    SearchRank: { placeholder?: string }
    SearchScanResult: { id: string; pageType?: string }
    SearchImgResult: { filePath?: string; pageType?: string }
    SearchActivityList: { keyword?: string }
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
    UserPasswordPaySetConfirm: { backUrl?: MainPageName | MorePageName }
    UserAvatarCropper: { destWidth?: string; rectWidth?: string; fileType?: 'jpg' | 'png' }
    UserRule: { entryTypes?: Id | Id[]; terminal?: Id; platform?: Id; title?: string }
    MyAddress: { type?: string }
    MyAddressChange: { from?: string; orderCode: string }
    MyConsignee: { type?: string; chooseId?: string }
    Position: { location?: string; select?: string; redirect?: string; hideBack?: string; selectedBack?: string }
    logs: { type?: string; action?: string }
    paihang: { type?: string }
    other: { user_id?: Id }
    infordetail: { id?: Id }
    MyAccountNameSet: { nickname?: string }
    MyAccountSignatureSet: { value?: string }
    OrderConfirmPaySuccess: { orderCode?: string; orderAmount?: string; status?: string }
    StoreGuideSelectGuide: { storeName?: string; entityId?: Id; guideId?: Id }
    MyInvoiceApply: { orderCode: string }
    MyInvoiceDetail: { orderCode: string; storeId?: Id; storeName?: string }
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
    MyOrderRider: { orderCode: string; packageCode: string }
    MyOrderCancelResult: { orderCode: string }
    MyOrderFinishResult: { orderCode: string }
    MyOrderHelp: { orderCode: string; type?: string }
    MyOrderDetail: { orderCode: string; back?: string }
    MyOrderMethod: { orderCode: string; soItemId?: string; shipStatus?: string }
    MyOrderProductChoose: { orderCode: string; soItemId?: string }
    MyOrderSellDetail: { id: Id }
    MyOrderSellProgress: { id: Id }
    MyCommentDetail: { id: Id; orderCode?: string }
    Livestream: { liveId: Id }
    LiveSearch: { type?: Id }
    LiveBack: { liveId: Id }
    CommunityGrouponCommissionDetail: { id: Id }
    CommunityGrouponMyOrderDetail: { id?: string }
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
    MyDistributionPointGoods: { level?: string; customerType?: string }
    MyDistributionCustomer: { active?: string }
    MyDistributionChannelNo: { type?: string }
    MyNewsCenter: { redirect?: MainPageName | MorePageName }
    MyConsultDetail: { id: Id }
    MyScanShoppingIndex: { storeId?: Id }
    MyMakerCustom: { tab?: string }
    MyMakerPoster: { tab?: string }
    MyMakerMember: { id?: Id; shareUserId?: Id; scene?: string }
    Index: { id?: string }
  }
}
