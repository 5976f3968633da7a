import type { PageParams, Query } from '@/kit/pages'
import type { CheckoutParams, OrderConfirmParams, PickupAddress, Sharer } from './checkout'
import type { CommissionOrderDetail } from './distribution'
import type { InvoiceRequest } from './invoice'
import type { LoginApiInfo } from './login-info'
import type { UserProfile } from './member'
import type { Sender } from '@/utils/sender'
import type { Unsettled } from '@/utils/sending'
import type { AppInfo, ChosenCity, Id, PositionInfo, StoreInfo } from './types'

/** All entries of the app's cache, by their keys. */
declare module '@/utils/min-cache' {
  interface CacheEntries {
    /** Token of the login. */
    ut: string
    /** Session id of the trade service, which is separate from the login. */
    JSESSIONID: string
    loginAPiInfo: LoginApiInfo
    /** Id of the member who is logged in. Keeps the data of different members apart, also after a restart. */
    memberId: Id
    /** Complete mobile number of the member, if it is known. */
    mobile: string
    /** Id of a login with another app's account, such as WeChat's, that still has to be bound to a member. */
    unionLoginId: string
    /** Settings of the app, as the server returned them. */
    appInfo: Partial<AppInfo>
    /** Address of another back end, which replaces the app's usual one. */
    accessDomain: string
    /** Place where the phone is, or the place that the shopper has chosen because the phone's place wasn't known. */
    position: PositionInfo
    /** Place for which the shopper sees prices and stock. */
    location: PositionInfo
    /**
     * "99" once the phone has failed to give its location, such as after a refused permission. It stays if a later try
     * succeeds. The app itself doesn't read it.
     */
    isLocation: string
    /** City in which the shopper is looking for a place. */
    city: ChosenCity
    /** City in which the member is looking for a personal shop assistant. */
    guideCity: ChosenCity
    /** Page that opens once the shopper has chosen a place. */
    onLocation: { query: Query }
    store: Partial<StoreInfo>
    storeIdForRegister: Id
    /** Id of the store whose page was opened last. */
    cacheStoreId: Id
    /** Number of the maker whose link the shopper opened last. Makers earn by recommending goods. */
    makerNum: string
    /** Id of the user who shared the link that the shopper opened last. */
    shareUserId: Id
    /** Share code of the link that the shopper opened last. */
    shareCode: string
    /** Number of the maker who invited the shopper. It is filled in when the shopper applies to become a maker. */
    inviteMakerNum: string
    /** The member's own number as a maker. With it, the app ignores links that the member shared and then opened. */
    ownMakerNum: string
    /** Codes of links that the member has shared. With them, the app ignores the member's own links. */
    ownShareCodes: string[]
    /**
     * People whose links the shopper has opened, the latest first. `goods` has the ids of the products and variants
     * that each of them shared.
     */
    sharers: (Sharer & { goods: string[] })[]
    networkType: string
    /** Whether night mode is on. */
    theme: boolean
    launchFlag: boolean
    appInNotify: boolean
    /** Height of the saved addresses on the page where a place is chosen, in px. */
    addressesHeight: number
    mediaRatios: [address: string, ratio: number][]
    /**
     * Ratios of width to height of posts' covers. The key is the post's id, followed by " video" if the cover is a
     * video.
     */
    coverRatios: [id: string, ratio: number][]
    /** Seconds for which the member has to stay on the home page to earn a game's reward. */
    cacheTime: number | string
    /** Game that gives the reward: the key of its setting, such as "chickenGameConfig". */
    fromKey: string
    /** Id of the player on the games' server. */
    taobaoke_userinfo: string
    /** The purchase in the checkout. */
    OrderConfirmParams: OrderConfirmParams
    /** Page that the checkout returns to if the goods can't be bought. */
    OrderConfirmBack: { name: string; params: Query } | null
    /**
     * The open checkout. It goes on when its page is opened again, such as after a reload or after a pay password was
     * set.
     */
    keptCheckout: {
      purchase: OrderConfirmParams
      sessionId: string
      /** Warnings that the buyer has accepted, and the chosen address or pickup person. */
      agreed?: Pick<
        CheckoutParams,
        'ignore' | 'skipNoDelivery' | 'skipOnGiftLimited' | 'skipOnExchangeLimited' | 'receiverId' | 'userAddressId'
      >
      /** Requested invoices, by the ids of the stores. */
      invoices?: Record<string, InvoiceRequest>
    }
    /** An order that was placed, though no page has shown it yet. */
    untoldOrder: { purchase?: OrderConfirmParams; sessionId?: string; orderCode: string }
    /** A checkout that was submitted without a response so far. It may have become an order. */
    sentCheckout: CheckoutParams
    /** Parameters of the cashier's page, kept while the shopper pays in another app. */
    payData: PageParams['OrderConfirmCashier']
    /**
     * Prices that the shopper has seen, by the cart and by the line: the lowest ones for a cart, the last ones for
     * goods that are bought without a cart. The latter are under `atOnce`. A higher price is pointed out before the
     * payment.
     */
    seenPrices: Record<string, Record<string, number>>
    /** Pickup points for a parcel, and the one that is chosen now. */
    pickupAddressList: { pickupAddress?: PickupAddress; pickupAddressList: PickupAddress[] }
    /** Parameters of the checkout's page, kept while the member sets a pay password. */
    successPageQuery: Query
    /** The order or invitation behind the commission that the member tapped last. */
    commissionOrderByOrderDTO: CommissionOrderDetail
    /** Id of the account that the next withdrawal goes to. */
    checkedChannelId: Id
    /** Last known status of the member as a maker: one of `makerStatuses`. */
    makerStatus: number
    /** Whether the wallet shows its amounts. */
    myWalletEye: boolean
    myOrderSearch: string[]
    /**
     * Whether a step back from the member's own community page leads to the community's tab. Set after a post was
     * published or changed, which opens that page.
     */
    postedit: boolean
    /** A product whose shown price includes coupons, and the coupons that the shopper still has to receive for it. */
    promisedCoupons: { mpId: Id; hermesIds: Id[] }
    /**
     * Changes of the profile that weren't saved because the login had ended. They are saved when the profile's page is
     * next shown after a login.
     */
    heldUpProfile: Partial<UserProfile>
    /** Unsaved changes in forms, as JSON, by the addresses of their pages. */
    keptForms: Record<string, { by: Sender; changes: string }>
    /**
     * Requests without a response. Before the same request is sent again, the app asks the server whether the first try
     * has succeeded.
     */
    unsettledDeeds: Unsettled[]
    /**
     * Requests without a response, as earlier versions of the app have stored them. Each key consists of the sender's
     * name in `knownMembers` and the request's name.
     */
    unsettled: Record<string, Omit<Unsettled, 'name' | 'by'>>
    knownMembers: ({ name: string } & Sender)[]
    /** Id by which the server knows the search history of this phone. */
    searchGuid: string
  }
}
