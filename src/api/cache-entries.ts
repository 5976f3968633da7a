import type { PageParams, Query } from '@/kit/pages'
import type { CheckoutParams, OrderConfirmParams, PickupAddress, Sharer } from './checkout'
import type { CommissionOrderDetail } from './distribution'
import type { InvoiceRequest } from './invoice'
import type { LoginApiInfo } from './login-info'
import type { UserProfile } from './member'
import type { Sender } from '@/utils/sender'
import type { Unsettled } from '@/utils/sending'
import type { AppInfo, ChosenCity, Id, PositionInfo, StoreInfo } from './types'

/** All that is kept in the cache, by its key. */
declare module '@/utils/min-cache' {
  interface CacheEntries {
    /** The login's token. */
    ut: string
    /** The trade service's own session. */
    JSESSIONID: string
    loginAPiInfo: LoginApiInfo
    /** By it members are told apart, also after a restart. */
    memberId: Id
    /** The member's whole number, where it is known. */
    mobile: string
    /** An outside login that still has to be bound to a member. */
    unionLoginId: string
    /** The app's settings as the server gave them. */
    appInfo: Partial<AppInfo>
    /** Another back end to talk to. */
    accessDomain: string
    /** Where the phone is, and where the member shops. */
    position: PositionInfo
    location: PositionInfo
    /** "99" after a refused permission. */
    isLocation: string
    /** Where a place is being looked for. */
    city: ChosenCity
    /** Where the member looks for a shopping guide. */
    guideCity: ChosenCity
    /** The page that waits for a place. */
    onLocation: { query: Query }
    store: Partial<StoreInfo>
    storeIdForRegister: Id
    /** The store whose page was opened last. */
    cacheStoreId: Id
    /** Who brought the shopper here. */
    makerNum: string
    shareUserId: Id
    shareCode: string
    inviteMakerNum: string
    /** The member's own, by which others are led here: their maker's number, and the codes of what they have shared. */
    ownMakerNum: string
    ownShareCodes: string[]
    /** Who led the shopper here, the latest first, and to which products: all ids of them, and of their variants. */
    sharers: (Sharer & { goods: string[] })[]
    networkType: string
    /** Night mode. */
    theme: boolean
    launchFlag: boolean
    appInNotify: boolean
    /** Of the saved addresses on the page where a place is chosen, in px. */
    addressesHeight: number
    mediaRatios: [address: string, ratio: number][]
    /** Of posts' covers, by the posts' ids. */
    coverRatios: [id: string, ratio: number][]
    /** A timed visit that earns points: the seconds left, and its task. */
    cacheTime: number | string
    fromKey: string
    /** The player's id on the games' server. */
    taobaoke_userinfo: string
    /** What is bought, and the page that the checkout returns to when it can't be. */
    OrderConfirmParams: OrderConfirmParams
    OrderConfirmBack: { name: string; params: Query } | null
    /** The checkout that goes on when its page opens anew: after a reload, or when a pay password was set. */
    keptCheckout: {
      purchase: OrderConfirmParams
      sessionId: string
      /** What the buyer goes on in spite of, who picks it up, and where. */
      agreed?: Pick<
        CheckoutParams,
        'ignore' | 'skipNoDelivery' | 'skipOnGiftLimited' | 'skipOnExchangeLimited' | 'receiverId' | 'userAddressId'
      >
      /** Asked of the stores, by their ids. */
      invoices?: Record<string, InvoiceRequest>
    }
    /** Ordered, and no page shows it yet. */
    untoldOrder: { purchase?: OrderConfirmParams; sessionId?: string; orderCode: string }
    /** Whether an order has come of it is still unknown. */
    sentCheckout: CheckoutParams
    /** What the cashier was opened with, while another app takes the money. */
    payData: PageParams['OrderConfirmCashier']
    /** What lines have cost when they were seen last, by the cart and by the line. */
    seenPrices: Record<string, Record<string, number>>
    /** Where a parcel can wait, and the point that is chosen now. */
    pickupAddressList: { pickupAddress?: PickupAddress; pickupAddressList: PickupAddress[] }
    /** The checkout's query while a pay password is set. */
    successPageQuery: Query
    /** The order behind the commission that was tapped last. */
    commissionOrderByOrderDTO: CommissionOrderDetail
    /** The account that the next withdrawal goes to. */
    checkedChannelId: Id
    /** How far the member was as a maker when the server last said so. */
    makerStatus: number
    /** The figures of the wallet are shown. */
    myWalletEye: boolean
    myOrderSearch: string[]
    /** The next step back from one's own page in the community leads to its tab: a new post has led there. */
    postedit: boolean
    /** Coupons that the price of the next purchase counts, and the goods that they are for. */
    promisedCoupons: { mpId: Id; hermesIds: Id[] }
    /** What the member has changed of their profile as their login ended. */
    heldUpProfile: Partial<UserProfile>
    /** What was changed in forms that are being filled in, as JSON, by the addresses of their pages. */
    keptForms: Record<string, { by: Sender; changes: string }>
    /** What was sent and never answered. */
    unsettledDeeds: Unsettled[]
    /** As earlier versions noted it: under the name of its sender below, and that of the deed. */
    unsettled: Record<string, Omit<Unsettled, 'name' | 'by'>>
    knownMembers: ({ name: string } & Sender)[]
    /** By it the server knows what was searched for on this phone. */
    searchGuid: string
  }
}
