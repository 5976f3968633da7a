import { computed, inject, provide, reactive, ref, toRaw, watch, type InjectionKey } from 'vue'
import {
  cartChangeChecked,
  cartDeleteUpdate,
  cartNumEdit,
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
import { reloadAt, useEventBus } from '@/hooks'
import { nextTask } from '@/kit/next-task'
import { onOnline, usePage } from '@/kit/pages'
import { saveSeenPrices } from '@/shop/payment/seen-prices'
import { useAppStore } from '@/store/modules/app'
import { useCartStore } from '@/store/modules/cart'
import { getMapInfo } from '@/store/shop'
import { logUnlessRefused, messageOf, showError } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { forSameUser } from '@/utils/sender'
import { forgetUnsettledShownOn } from '@/utils/sending'
import { serverNow } from '@/utils/server-clock'
import { serverTime } from '@/utils/server-time'

export const linesOf = (stores?: CartStore[] | null): CartItem[] =>
  (stores ?? []).flatMap((store) => store.cartStoreHermesList.flatMap(({ itemList }) => itemList))

/**
 * Returns the rows for a group of lines with the same promotions. A group without lines still has one row, which shows
 * the promotions.
 */
export const rowsOf = (group: CartPromotionGroup): (CartItem | CartPromotionGroup)[] =>
  group.itemList.length ? group.itemList : [group]

/**
 * Returns the stores whose goods can be bought. In the cart for neighbours' purchases, each purchase has its own list
 * of stores.
 */
const storesOf = (info?: CartInfo) => [info, ...(info?.cartViewList ?? [])].flatMap((part) => part?.cartStoreList ?? [])
export const validLines = (info?: CartInfo): CartItem[] => linesOf(storesOf(info))

export const invalidLines = (info?: CartInfo): CartItem[] => [
  ...linesOf(info?.invalidCartStoreList),
  ...(info?.invalidItemList ?? []),
]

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
 * Adds `refId` to each line, and `storeId` to the lines of a store, since requests about a line need them. The server
 * may send them only once, above the lines. `refId` is the id of the neighbours' purchase or, in a cart with the goods
 * of a single store, the id of this store.
 */
function nameLines({ cartStoreList, invalidCartStoreList, invalidItemList, cartViewList = [] }: CartInfo, refId?: Id) {
  for (const line of invalidItemList ?? []) line.refId ??= refId
  const parts = [{ refId, cartStoreList }, { refId, cartStoreList: invalidCartStoreList }, ...cartViewList]
  for (const part of parts)
    for (const store of part.cartStoreList ?? []) {
      store.cartStoreHermesList ??= []
      for (const group of store.cartStoreHermesList) group.itemList ??= []
      for (const line of linesOf([store])) {
        line.refId ??= part.refId
        line.storeId ??= store.storeId
      }
    }
}

/** Keeps the old objects for lines that haven't changed. Only changed lines are then drawn again. */
function reuseUnchangedLines(info: CartInfo, before?: CartInfo) {
  const known = new Map([...validLines(before), ...invalidLines(before)].map((line) => [line.itemId, line]))
  const oldIfUnchanged = (line: CartItem) => {
    const old = known.get(line.itemId)
    return old && JSON.stringify(old) === JSON.stringify(line) ? old : line
  }
  for (const store of [...storesOf(info), ...(info.invalidCartStoreList ?? [])])
    for (const group of store.cartStoreHermesList) group.itemList = group.itemList.map(oldIfUnchanged)
  info.invalidItemList = info.invalidItemList?.map(oldIfUnchanged)
}

/** Returns the time at which a flash sale next changes the price: its start or, after that, its end. */
const nextPriceChangeOf = ({ secondKill }: CartItem) =>
  secondKill && serverTime(secondKill.startTime) > serverNow() ? secondKill.startTime : secondKill?.endTime

export const productOf = ({ parentId, storeMpId }: CartItem | CartPackagePart): Id => parentId ?? storeMpId

const track = (ev: string, line: CartItem) =>
  void useAppStore().userBehaviorTrack({ ev, pri: productOf(line), prm: line.num, store_id: line.storeId })

/**
 * Creates a cart with the functions that change it. Changed quantities, selections and deletions are shown at once,
 * then sent. Other changes, such as another variant, are shown when the cart has loaded again.
 * Changes are sent one after the other. After the last one, the cart is loaded again, since the server calculates
 * prices and promotions.
 */
function createCart(kindNow: () => CartKey, loadCart = getCartInfoList) {
  const page = usePage()
  const kind = ref(kindNow())
  const store = useCartStore()
  const recordKey = () => JSON.stringify(kind.value)
  const info = ref<CartInfo | undefined>(store.records[recordKey()])
  const isFailed = ref(false)
  /** Message of the server if the cart couldn't be loaded. */
  const refusal = ref<string>()
  const isEdit = ref(false)
  /**
   * Whether the displayed total may be wrong, since the shopper has changed something, or since the page began with
   * cached data. It is correct again when the cart has loaded.
   */
  const isSumOld = ref(!!info.value)

  /**
   * Marks the start of a request or change. The returned function tells whether this is still the newest one. Responses
   * to older ones are ignored.
   */
  const begin = newestOnly()
  /**
   * Promise of the last change. Changes are sent one after the other, and the cart is loaded only after all of them.
   */
  let sending: Promise<unknown> = Promise.resolve()
  /** Error of the last change that failed. */
  let failure: unknown

  /** Switches to another cart if `kindNow` returns another one. Its cached data are shown until it has loaded. */
  function follow() {
    const before = recordKey()
    kind.value = kindNow()
    if (recordKey() !== before) info.value = store.records[recordKey()]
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

  async function loadForPlace() {
    const { id, cityCode, latitude, longitude, provinceCode, regionCode } = getMapInfo()
    const place = { cityCode, latitude, longitude, provinceCode, regionCode }
    const isTakenAlong = kind.value.businessType === businessTypes.scan
    return loadCart({ ...kind.value, ...place, userAddressId: isTakenAlong ? undefined : id })
  }

  async function getCartList() {
    const isNewest = begin()
    isFailed.value = false
    const { records } = store // a login meanwhile replaces `store.records`
    try {
      await sending
      follow()
      const { data } = await loadForPlace()
      if (!isNewest()) return
      const next = data ?? { cartSummary: { totalNum: 0, totalAmount: 0 } }
      nameLines(next, kind.value.refId)
      if (!isEdit.value) changeChecked(next)
      reuseUnchangedLines(next, toRaw(info.value))
      info.value = records[recordKey()] = next
      saveSeenPrices(
        recordKey(),
        validLines(next)
          .filter(({ packageType }) => !packageType)
          .map((line) => [line, line.hermesPrice || line.price]),
      )
      isSumOld.value = false
      if (page?.isTop.value) forgetUnsettledShownOn(page.record.name)
      refreshCount()
    } catch (error) {
      if (!isNewest()) return
      isFailed.value = true
      if (info.value) return showError(error) // the old cart stays visible
      refusal.value = messageOf(error)
      logUnlessRefused('cart', error)
    }
  }

  reloadAt(() => validLines(info.value).map(nextPriceChangeOf), getCartList)
  onOnline(() => void (isFailed.value && getCartList()))
  // An order may be placed after the shopper has stepped back from the checkout. A hidden cart loads when it shows again.
  useEventBus('cartReduced', () => void (page?.isTop.value && getCartList()))

  /** Updates the number of goods on the cart's tab, and on buttons that open the cart. */
  function refreshCount() {
    const { getCount, getCount2 } = useCartStore()
    const { businessType } = kind.value
    if (businessType === businessTypes.scan) return
    const isGroup = businessType === businessTypes.communityGroup
    void (isGroup ? getCount2 : getCount)()
  }

  watch(isEdit, (isOn) => isOn || changeChecked(info.value))

  /**
   * Sends a change of the cart by `send`, then loads the cart again. Meanwhile, the `lines` already have the new values
   * in `now`. If the request fails, they get their old values back.
   */
  async function change(lines: CartItem[], now: Partial<CartItem>, send: () => Promise<unknown>) {
    const isNewest = begin()
    const before = lines.map((line) => ({ ...line }))
    for (const line of lines) Object.assign(line, now)
    isSumOld.value = true
    const sent = sending.then(forSameUser(send))
    sending = sent.catch(() => {})
    try {
      await sent
    } catch (error) {
      for (const [index, line] of lines.entries()) Object.assign(line, before[index])
      failure = error
      throw error
    } finally {
      if (isNewest()) void getCartList()
    }
  }

  const named = (lines: CartItem[]) => lines.map(({ itemId, refId }) => ({ itemId, refId }))

  /** Whether a line can be selected: to buy it or, in edit mode, to delete it or add it to the favourites. */
  const canTick = ({ presell, disable, noGoodsButShow }: CartItem) =>
    isEdit.value ? !presell : !disable && !noGoodsButShow

  /** Returns the state of the checkbox for `lines`, such as all lines of a store, and the function for a tap on it. */
  function boxOf(lines: CartItem[]) {
    const open = lines.filter(canTick)
    const isTicked = open.length > 0 && open.every(({ checked }) => checked)
    const checked = Number(!isTicked)
    const tap = () =>
      change(open, { checked }, () => cartChangeChecked({ ...kind.value, checked, itemIdList: named(open) }))
    return { isTicked, isDisabled: !open.length, tap }
  }

  async function setNum(line: CartItem, num: number) {
    const ev = num < line.num ? 'minus_cart' : 'plus_cart'
    const { itemId, refId } = line
    await change([line], { num }, () => cartNumEdit({ ...kind.value, refId, detail: { itemId, num } }))
    track(ev, { ...line, num })
  }

  function changeGoods({ itemId, refId }: CartItem, detail: CartLineChoice) {
    const contentsIn = (cart?: CartInfo) => {
      const line = [...validLines(cart), ...invalidLines(cart)].find((line) => line.itemId === itemId)
      return JSON.stringify([line?.storeMpId, line?.num, line?.cartItemMaterialGroupList, line?.combinationGroupList])
    }
    const contents = {
      known: contentsIn(info.value),
      ask: async () => contentsIn((await loadForPlace()).data ?? undefined),
    }
    return change([], {}, () => getCartChangeSkuUpdate({ ...kind.value, refId, itemId, detail }, contents))
  }

  async function remove(lines: CartItem[]) {
    const before = info.value!
    const wasEdit = isEdit.value // an empty cart ends the edit mode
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
      await change([], {}, () => cartDeleteUpdate({ ...kind.value, itemIdList: named(lines) }))
    } catch (error) {
      info.value = before
      isEdit.value = wasEdit
      throw error
    }
    for (const line of lines) track('delete_cart', line)
  }

  /** Waits until all changes have been sent. Returns the error of a change that has failed meanwhile, if any. */
  async function allSent(): Promise<unknown> {
    const [last, known] = [sending, failure]
    await last
    await nextTask() // an action with several changes sends its next one now
    if (failure !== known) return failure
    if (last !== sending) return allSent()
  }

  return reactive({
    kind,
    info,
    isFailed,
    refusal,
    isEdit,
    isSumOld,
    isScan: computed(() => kind.value.businessType === businessTypes.scan),
    getCartList,
    change,
    canTick,
    boxOf,
    setNum,
    changeGoods,
    remove,
    allSent,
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
