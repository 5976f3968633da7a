import type { PageParams, Query } from '@/kit/pages'
import type { CheckoutParams, OrderConfirmParams, PickupAddress, Sharer } from './checkout'
import type { CommissionOrderDetail } from './distribution'
import type { InvoiceRequest } from './invoice'
import type { LoginApiInfo } from './login-info'
import type { UserProfile } from './member'
import type { User } from '@/utils/current-user'
import type { UnsettledRequest } from '@/utils/sending'
import type { AppInfo, ChosenCity, Id, PositionInfo, StoreInfo } from './types'

declare module '@/utils/min-cache' {
  interface CacheEntries {
    /** Token of the login, which the app sends with its requests. */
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
    appInfo: Partial<AppInfo>
    /** Url of another back end, which replaces the app's usual one. */
    accessDomain: string
    /**
     * Place where the phone is. While this is unknown, the entry holds the place that the shopper has chosen, or the
     * default place.
     */
    position: PositionInfo
    /** Place for which the shopper sees prices and stock. */
    location: PositionInfo
    /**
     * "99" once the phone has failed to give its location, such as after a refused permission. The entry stays even if
     * a later try succeeds. The app itself doesn't read it.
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
    /** Number of the maker whose link the shopper opened last. */
    makerNum: string
    /** Id of the user who shared the link that the shopper opened last. The app itself reads `sharers` instead. */
    shareUserId: Id
    /** Share code of the link that the shopper opened last. The app itself reads `sharers` instead. */
    shareCode: string
    /** Number of the maker who invited the shopper. The application to become a maker is filled with it. */
    inviteMakerNum: string
    /** The member's own number as a maker, by which the app recognises the member's own links. */
    ownMakerNum: string
    /** Codes of links that the member has shared, by which the app recognises the member's own links. */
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
    /** Key of the game that rewards a stay on the home page, such as "chickenGameConfig". */
    fromKey: string
    /** Id of the player on the games' server. */
    taobaoke_userinfo: string
    /** The purchase for which the checkout was opened last. */
    OrderConfirmParams: OrderConfirmParams
    /** Page that the checkout returns to if the goods can't be bought. */
    OrderConfirmBack: { name: string; params: Query } | null
    /**
     * The open checkout. The shopper can continue it when its page is opened again, such as after a reload or after
     * setting a pay password.
     */
    keptCheckout: {
      purchase: OrderConfirmParams
      sessionId: string
      /** Warnings that the buyer has accepted, and the chosen address or pickup person. */
      agreed?: Pick<
        CheckoutParams,
        'ignore' | 'skipNoDelivery' | 'skipOnGiftLimited' | 'skipOnExchangeLimited' | 'receiverId' | 'userAddressId'
      >
      /** Requested invoices. `noteAndInvoiceKeyOf` returns the key for each store. */
      invoices?: Record<string, InvoiceRequest>
    }
    /** An order that was placed, but that no page has shown to the buyer yet. */
    untoldOrder: { purchase?: OrderConfirmParams; sessionId?: string; orderCode: string }
    /** A checkout that was submitted, but whose response hasn't arrived. The server may have made it an order. */
    sentCheckout: CheckoutParams
    /** Parameters of the page on which the shopper pays, kept while the shopper is in another app to pay. */
    payData: PageParams['OrderConfirmCashier']
    /**
     * Prices that the shopper has seen, so that the checkout can point out a price that has risen. The outer key is the
     * cart, or `noCartKey`. The inner key is the line (`lineKeyOf`).
     */
    seenPrices: Record<string, Record<string, number>>
    /** Pickup points from which the buyer can choose, and the chosen one. */
    pickupAddressList: { pickupAddress?: PickupAddress; pickupAddressList: PickupAddress[] }
    /** Parameters of the checkout's page, kept while the member sets a pay password. */
    successPageQuery: Query
    /** Source of the commission that the member tapped last: an order, an invitation or an upgrade. */
    commissionOrderByOrderDTO: CommissionOrderDetail
    /**
     * Id of the account that the member has chosen for the next withdrawal. If missing, the default account is used.
     */
    checkedChannelId: Id
    /** Last known status of the member as a maker: one of `makerStatuses`. */
    makerStatus: number
    /** Whether the wallet shows its amounts. */
    myWalletEye: boolean
    myOrderSearch: string[]
    /**
     * Whether a step back from the member's own community page leads to the community's tab. Set when the app opens
     * this page after a post was published or changed.
     */
    postedit: boolean
    /**
     * A product whose displayed price includes the discount of coupons, and the ids of these coupons. When the shopper
     * buys the product, the app first claims those that the shopper doesn't have yet.
     */
    promisedCoupons: { mpId: Id; hermesIds: Id[] }
    /**
     * Changes of the profile that weren't saved because the login had ended. They are saved if the profile's page is
     * shown within 20 minutes after the next login.
     */
    heldUpProfile: Partial<UserProfile>
    /** Unsaved changes in forms, as JSON. The key is the form's name, which is mostly the path of its page. */
    keptForms: Record<string, { by: User; changes: string }>
    /**
     * Requests of `sendOnce` and `sendProven` whose result is unknown, since there was no response. When the same
     * request is made again, the app first finds out whether the earlier one has succeeded.
     */
    unsettledDeeds: UnsettledRequest[]
    /** Id by which the server knows the search history of this phone. */
    searchGuid: string
  }
}
