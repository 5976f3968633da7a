import { computed, inject, provide, reactive, ref, toRaw, watch, type InjectionKey } from 'vue'
import {
  cartChangeChecked,
  cartDeleteUpdate,
  cartNumEdit,
  cartPageOf,
  getCartChangeSkuUpdate,
  getCartInfoList,
  type CartInfo,
  type CartItem,
  type CartPackagePart,
  type CartPromotionGroup,
  type CartStore,
} from '@/api/cart'
import { type CartKey } from '@/api/cart-count'
import { businessTypes } from '@/api/codes/cart'
import type { CartLineChoice } from '@/api/product'
import type { Id } from '@/api/types'
import { reloadAt, useEventBus, useRetry } from '@/hooks'
import { nextTask } from '@/kit/next-task'
import { onOnline, usePage } from '@/kit/pages'
import { saveSeenPrices } from '@/shop/payment/seen-prices'
import { useAppStore } from '@/store/modules/app'
import { useCartStore } from '@/store/modules/cart'
import { getMapInfo } from '@/store/shop'
import { logUnlessRefused, messageOf, showError } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { forgetUnsettledShownOn } from '@/utils/sending'
import { serverNow } from '@/utils/server-clock'
import { parseServerTime } from '@/utils/server-time'

export const cartLinesOf = (stores?: CartStore[] | null): CartItem[] =>
  (stores ?? []).flatMap((store) => store.cartStoreHermesList.flatMap(({ itemList }) => itemList))

/**
 * Returns the rows for a group of lines with the same promotions. A group without lines still has one row, which shows
 * the promotions.
 */
export const groupRowsOf = (group: CartPromotionGroup): (CartItem | CartPromotionGroup)[] =>
  group.itemList.length ? group.itemList : [group]

/**
 * Returns the stores whose goods can be bought. In the cart for neighbours' purchases, in which neighbours order
 * together, each purchase has its own list of stores.
 */
const availableStoresOf = (info?: CartInfo) =>
  [info, ...(info?.cartViewList ?? [])].flatMap((part) => part?.cartStoreList ?? [])
export const validLines = (info?: CartInfo): CartItem[] => cartLinesOf(availableStoresOf(info))

export const invalidLines = (info?: CartInfo): CartItem[] => [
  ...cartLinesOf(info?.invalidCartStoreList),
  ...(info?.invalidItemList ?? []),
]

const allLines = (info?: CartInfo) => [...validLines(info), ...invalidLines(info)]

/** Returns the stores without the deleted lines. Stores and groups that have no lines left are removed, too. */
const withoutLines = (deletedLines: CartItem[], stores?: CartStore[] | null) =>
  stores?.flatMap((store) => {
    const groups = store.cartStoreHermesList.flatMap((group) => {
      const itemList = group.itemList.filter((line) => !deletedLines.includes(line))
      return itemList.length ? { ...group, itemList } : []
    })
    return groups.length ? { ...store, cartStoreHermesList: groups } : []
  })

/**
 * Deselects the lines that can't be bought. They can be selected only in edit mode, to be deleted or added to the
 * favourites.
 */
export function changeChecked(info?: CartInfo) {
  for (const line of invalidLines(info)) line.checked = 0
}

/**
 * Adds `refId` to each line, and `storeId` to the lines of a store, since requests about a line need these ids. The
 * server may send these ids only once for several lines, in the record that contains the lines. `refId` is the id of
 * the neighbours' purchase or, in a cart with the goods of a single store, the id of this store.
 */
function addLineIds({ cartStoreList, invalidCartStoreList, invalidItemList, cartViewList = [] }: CartInfo, refId?: Id) {
  for (const line of invalidItemList ?? []) line.refId ??= refId
  const parts = [{ refId, cartStoreList }, { refId, cartStoreList: invalidCartStoreList }, ...cartViewList]
  for (const part of parts)
    for (const store of part.cartStoreList ?? []) {
      store.cartStoreHermesList ??= []
      for (const group of store.cartStoreHermesList) group.itemList ??= []
      for (const line of cartLinesOf([store])) {
        line.refId ??= part.refId
        line.storeId ??= store.storeId
      }
    }
}

/** Keeps the old objects for lines that haven't changed. Only changed lines are then rendered again. */
function reuseUnchangedLines(info: CartInfo, before?: CartInfo) {
  const linesById = new Map(allLines(before).map((line) => [line.itemId, line]))
  const oldIfUnchanged = (line: CartItem) => {
    const old = linesById.get(line.itemId)
    return old && JSON.stringify(old) === JSON.stringify(line) ? old : line
  }
  for (const store of [...availableStoresOf(info), ...(info.invalidCartStoreList ?? [])])
    for (const group of store.cartStoreHermesList) group.itemList = group.itemList.map(oldIfUnchanged)
  info.invalidItemList = info.invalidItemList?.map(oldIfUnchanged)
}

/** Returns the time at which a flash sale next changes the price: its start or, after that, its end. */
const nextPriceChangeTimeOf = ({ secondKill }: CartItem) =>
  secondKill && parseServerTime(secondKill.startTime) > serverNow() ? secondKill.startTime : secondKill?.endTime

export const productIdOf = ({ parentId, storeMpId }: CartItem | CartPackagePart): Id => parentId ?? storeMpId

const trackLine = (ev: string, line: CartItem) =>
  void useAppStore().userBehaviorTrack({ ev, pri: productIdOf(line), prm: line.num, store_id: line.storeId })

/**
 * Creates a cart with the functions that change it. Changed quantities, selections and deletions are shown at once,
 * then sent. Other changes, such as another variant, are shown when the cart has loaded again. Until then, the line is
 * marked by `isChanging`.
 * Changes are sent one after the other. After the last one, the cart is loaded again, since the server calculates
 * prices and promotions.
 */
function createCart(currentKind: () => CartKey, loadCart = getCartInfoList) {
  const page = usePage()
  const kind = ref(currentKind())
  const store = useCartStore()
  const cartCacheKey = () => JSON.stringify(kind.value)
  const info = ref<CartInfo | undefined>(store.records[cartCacheKey()])
  const isFailed = ref(false)
  /** Message of the server if the cart couldn't be loaded. */
  const refusal = ref<string>()
  const isEdit = ref(false)
  /**
   * Whether the displayed total may be wrong, since the shopper has changed something, or since the page began with
   * cached data. It is correct again when the cart has loaded.
   */
  const isTotalOutdated = ref(!!info.value)

  /**
   * Called when a request or a change of the cart begins. Returns a function that tells later whether this request or
   * change is still the newest. If not, its response is ignored.
   */
  const beginRequest = newestOnly()
  /** Error of the last change that failed. */
  let failure: unknown

  /**
   * Switches to another cart if `currentKind` now returns a different key. The cached data of the new cart are shown
   * until the cart has loaded.
   */
  function switchCartIfKindChanged() {
    const before = cartCacheKey()
    kind.value = currentKind()
    if (cartCacheKey() !== before) info.value = store.records[cartCacheKey()]
  }

  /**
   * Hides an empty cart after a login or logout, which replaces `records`. The guest's cart may be empty while the
   * member's cart has goods in it.
   */
  watch(
    () => store.records,
    () => {
      if (!validLines(info.value).length && !invalidLines(info.value).length) info.value = undefined
    },
    { flush: 'sync' },
  )

  async function loadCartForPlace() {
    const { id, cityCode, latitude, longitude, provinceCode, regionCode } = getMapInfo()
    const place = { cityCode, latitude, longitude, provinceCode, regionCode }
    const isScanCart = kind.value.businessType === businessTypes.scan
    return loadCart({ ...kind.value, ...place, userAddressId: isScanCart ? undefined : id })
  }

  async function loadAndShowCart(handleError: (error: unknown) => void) {
    const isNewest = beginRequest()
    isFailed.value = false
    const { records } = store // a login during the request replaces `store.records`
    try {
      const response = await loadAfterChanges('cart', async () => {
        if (!isNewest()) return
        switchCartIfKindChanged()
        return loadCartForPlace()
      })
      if (!response || !isNewest()) return
      const next = response.data ?? { cartSummary: { totalNum: 0, totalAmount: 0 } }
      addLineIds(next, kind.value.refId)
      if (!isEdit.value) changeChecked(next)
      reuseUnchangedLines(next, toRaw(info.value))
      info.value = records[cartCacheKey()] = next
      saveSeenPrices(
        cartCacheKey(),
        validLines(next)
          .filter(({ packageType }) => !packageType)
          .map((line) => [line, line.hermesPrice || line.price]),
      )
      isTotalOutdated.value = false
      retry.stopRetrying()
      if (page?.isTop.value) forgetUnsettledShownOn(cartPageOf(kind.value))
      refreshCartCount()
    } catch (error) {
      if (!isNewest()) return
      isFailed.value = true
      if (allLines(info.value).some(({ isChanging }) => isChanging)) retry.scheduleRetry()
      if (info.value) return handleError(error) // the old cart stays visible
      refusal.value = messageOf(error)
      logUnlessRefused('cart', error)
    }
  }

  const getCartList = () => loadAndShowCart(showError)
  /**
   * Repeats a failed reload as long as a line is marked by `isChanging`, since that line can't be changed again before
   * the cart has loaded. The shopper has seen the error, so it isn't shown again.
   */
  const retry = useRetry(() => loadAndShowCart((error) => logUnlessRefused('cart', error)))

  reloadAt(() => validLines(info.value).map(nextPriceChangeTimeOf), getCartList)
  onOnline(() => void (isFailed.value && getCartList()))
  // Reloads the cart when an order has taken goods out of it. The shopper may already have stepped back from the
  // checkout to the cart by then. If the cart is hidden, it reloads when it shows again.
  useEventBus('cartReduced', () => void (page?.isTop.value && getCartList()))

  /** Updates the number of goods on the cart's tab, and on buttons that open the cart. */
  function refreshCartCount() {
    const { getCount, getCount2 } = useCartStore()
    const { businessType } = kind.value
    if (businessType === businessTypes.scan) return
    const isGroup = businessType === businessTypes.communityGroup
    void (isGroup ? getCount2 : getCount)()
  }

  watch(isEdit, (isOn) => isOn || changeChecked(info.value))

  /**
   * Sends a change of the cart by `send`, then loads the cart again. The lines in `lines` get the values in `newValues`
   * at once. If the request fails, the lines get their old values back.
   */
  async function sendChange(lines: CartItem[], newValues: Partial<CartItem>, send: () => Promise<unknown>) {
    const isNewest = beginRequest()
    const changedFields = Object.keys(newValues) as (keyof CartItem)[]
    const before = lines.map((line) => Object.fromEntries(changedFields.map((field) => [field, line[field]])))
    for (const line of lines) Object.assign(line, newValues)
    isTotalOutdated.value = true
    try {
      await send()
    } catch (error) {
      for (const [index, line] of lines.entries()) Object.assign(line, before[index])
      failure = error
      throw error
    } finally {
      if (isNewest()) void getCartList()
    }
  }

  const lineIdsOf = (lines: CartItem[]) => lines.map(({ itemId, refId }) => ({ itemId, refId }))

  /** Whether a line can be selected: to buy it or, in edit mode, to delete it or add it to the favourites. */
  const canSelect = ({ presell, disable, noGoodsButShow }: CartItem) =>
    isEdit.value ? !presell : !disable && !noGoodsButShow

  /** Returns the state of the checkbox for `lines`, such as all lines of a store, and the function for a tap on it. */
  function checkboxOf(lines: CartItem[]) {
    const selectable = lines.filter(canSelect)
    const isChecked = selectable.length > 0 && selectable.every(({ checked }) => checked)
    const checked = Number(!isChecked)
    const toggle = () =>
      sendChange(selectable, { checked }, () =>
        cartChangeChecked({ ...kind.value, checked, itemIdList: lineIdsOf(selectable) }),
      )
    return { isChecked, isDisabled: !selectable.length, toggle }
  }

  async function setNum(line: CartItem, num: number) {
    const ev = num < line.num ? 'minus_cart' : 'plus_cart'
    const { itemId, refId } = line
    await sendChange([line], { num }, () => cartNumEdit({ ...kind.value, refId, detail: { itemId, num } }))
    trackLine(ev, { ...line, num })
  }

  /** Replaces the goods of a cart line, for example by another variant. */
  async function changeGoods(line: CartItem, detail: CartLineChoice) {
    const { itemId, refId } = line
    const lineContentIn = (cart?: CartInfo) => {
      const line = allLines(cart).find((line) => line.itemId === itemId)
      const comboParts = line?.packageHermes?.groupList?.flatMap(({ packageList = [] }) => packageList)
      return JSON.stringify([
        line?.storeMpId,
        line?.num,
        line?.cartItemMaterialGroupList,
        line?.combinationGroupList,
        comboParts?.map(({ storeMpId, num }) => [storeMpId, num]),
      ])
    }
    const contents = {
      contentBefore: lineContentIn(info.value),
      loadContent: async () => lineContentIn((await loadCartForPlace()).data ?? undefined),
    }
    const { storeMpId, num } = detail
    await sendChange([line], { storeMpId, num, isChanging: true }, () =>
      getCartChangeSkuUpdate({ ...kind.value, refId, itemId, detail }, contents),
    )
  }

  async function removeLines(lines: CartItem[]) {
    const before = info.value!
    const wasEdit = isEdit.value // if the request fails, the edit mode is restored, since an empty cart ends it
    const { cartStoreList, cartViewList, invalidCartStoreList, invalidItemList } = before
    info.value = {
      ...before,
      cartStoreList: withoutLines(lines, cartStoreList),
      cartViewList: cartViewList?.map((activity) => ({
        ...activity,
        cartStoreList: withoutLines(lines, activity.cartStoreList),
      })),
      invalidCartStoreList: withoutLines(lines, invalidCartStoreList),
      invalidItemList: invalidItemList?.filter((line) => !lines.includes(line)),
    }
    try {
      await sendChange([], {}, () => cartDeleteUpdate({ ...kind.value, itemIdList: lineIdsOf(lines) }))
    } catch (error) {
      info.value = before
      isEdit.value = wasEdit
      throw error
    }
    for (const line of lines) trackLine('delete_cart', line)
  }

  /** Waits until all changes have been sent. Returns the error of a change that has failed meanwhile, if any. */
  async function waitUntilSent(): Promise<unknown> {
    const failureBefore = failure
    await loadAfterChanges('cart', nextTask) // an action may make several changes, and needs a moment to send the next one
    if (failure !== failureBefore) return failure
  }

  return reactive({
    kind,
    info,
    isFailed,
    refusal,
    isEdit,
    isTotalOutdated,
    isScan: computed(() => kind.value.businessType === businessTypes.scan),
    getCartList,
    sendChange,
    canSelect,
    checkboxOf,
    setNum,
    changeGoods,
    removeLines,
    waitUntilSent,
  })
}

type Cart = ReturnType<typeof createCart>
const key: InjectionKey<Cart> = Symbol('cart')

/**
 * Creates the cart that components below get by `useCart`. It contains at most cached data until `getCartList` is
 * called.
 */
export function provideCart(...options: Parameters<typeof createCart>): Cart {
  const cart = createCart(...options)
  provide(key, cart)
  return cart
}

export const useCart = (): Cart => inject(key)!
