import { createChannel } from '@/kit/channel'

type Fields = Record<string, any>

/**
 * Events between pages and other parts that don't import each other. The type of each event is that of its data. `void`
 * means that the event has no data.
 */
export interface AppEvents {
  /** The shopper has chosen a store in the list of stores with personal shop assistants. The choice isn't saved yet. */
  selectStore: Fields
  /**
   * The shopper has chosen a personal shop assistant, whose store is part of the data. No page emits this at present,
   * since the list of assistants saves the choice itself.
   */
  selectGuide: Fields
  addCartSuccess: void
  /** Goods have left a cart, since they were ordered, or deleted at the checkout. */
  cartReduced: void
  /**
   * The place in which the shopper shops was set. It may also be the same place as before, now with its coordinates.
   */
  placeChanged: void
  /** The member has deleted one of their own records. Other pages may still show it. */
  deleted: { kind: 'address' | 'invoiceTitle' | 'bankCard' | 'order' | 'return' | 'post'; id: string | number }
  /**
   * The app is saving one of the member's own records. Lists show the new data at once, since the member may open the
   * record again before the lists have been reloaded. If `saved` rejects, they show the old data again.
   */
  saving: { kind: 'address' | 'invoiceTitle' | 'size'; record: Fields; saved: Promise<unknown> }
  /**
   * The member has changed an address or a pickup contact. Other pages may still show the old data. The event contains
   * all fields of the changed record.
   */
  addressChanged: Fields
  /** The member has added a gift card or a picking card. */
  cardBound: void
  closePopover: void
  onIndexPageScroll: { scrollTop: number }
  /** The shopper has scrolled the home page, so its header may have to change. */
  onIndexPlatIndexScroll: { scrollTop: number }
  /** The header of the home page has to read the cache again. */
  platIndexInit: void
  onRecommendPageScroll: { scrollTop: number }
  /** The shopper has left the home page, so its videos stop. */
  closeVideo: void
  /** Reloads the retailer-made pages that `exampleCmsModules` shows. Only tests emit this at present. */
  reloadData: void
  /**
   * Changes the tab bar of the page on top. Without data, the bar is shown again. An empty `list` hides it, and any
   * other `list` replaces its items. `value` is the index of the selected item.
   */
  tabbarShow: { list: Fields[]; value?: number } | void
  /**
   * The shopper has tapped an item in the tab bar of a store. `index` is 1 for the home page, 2 for the categories and
   * 7 for the products.
   */
  tabSwitch: { name: string; index: number }
  /** The shopper has tapped an item in the tab bar of the neighbours' purchases. */
  groupTab: { name: string; index: number }
  /**
   * Shows pictures and videos in full size. If `urls` is empty, the preview closes. `close` is called with the index of
   * the last item that was shown.
   */
  previewShow: { urls: (string | Fields)[]; current?: number; close?: (index: number) => void }
  /**
   * The shopper wants to log in instead of registering, since their mobile number has an account already. The login
   * page beneath the registration changes to this kind of login.
   */
  loginType: number
  /**
   * The member has passed the identity check for deleting the account. Contains the parameters of the check, and its
   * ticket `identification`.
   */
  myDestorySuccess: Fields
  /**
   * The member has passed the identity check for adding a bank card. Contains the parameters of the check, and its
   * ticket `identification`.
   */
  setMyBankCardsuccess: Fields
  /**
   * The member has changed their mobile number, and has left the page that confirms it. The value says whether they
   * have a password.
   */
  setMyMobileBindSuccess: boolean | undefined
  /**
   * Shows a poster if `noBeforeMake` is set. Other options only prepare the poster's sheet, which stays hidden. Without
   * data, the poster closes.
   */
  shareShow: Fields | void
}

export const events = createChannel<AppEvents>()
