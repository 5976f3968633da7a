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
import { reloadAt } from '@/hooks'
import { nextTask } from '@/kit/next-task'
import { onOnline, usePage } from '@/kit/pages'
import { notePrices } from '@/shop/payment/seen-prices'
import { useAppStore } from '@/store/modules/app'
import { useCartStore } from '@/store/modules/cart'
import { getMapInfo } from '@/store/shop'
import { noteFailure, wordsOf, tellFailure } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { forSender } from '@/utils/sender'
import { forgetShownOn } from '@/utils/sending'
import { serverNow } from '@/utils/server-clock'
import { serverTime } from '@/utils/server-time'

export const linesOf = (stores?: CartStore[] | null): CartItem[] =>
  (stores ?? []).flatMap((store) => store.cartStoreHermesList.flatMap(({ itemList }) => itemList))

/** A group without lines has a row all the same, for its promotions. */
export const rowsOf = (group: CartPromotionGroup): (CartItem | CartPromotionGroup)[] =>
  group.itemList.length ? group.itemList : [group]

/** Those that can be bought; in a neighbourhood's cart each activity has its own. */
const storesOf = (info?: CartInfo) => [info, ...(info?.cartViewList ?? [])].flatMap((part) => part?.cartStoreList ?? [])
export const validLines = (info?: CartInfo): CartItem[] => linesOf(storesOf(info))

export const invalidLines = (info?: CartInfo): CartItem[] => [
  ...linesOf(info?.invalidCartStoreList),
  ...(info?.invalidItemList ?? []),
]

/** Stores and groups without lines go, too. */
const withoutLines = (gone: CartItem[], stores?: CartStore[] | null) =>
  stores?.flatMap((store) => {
    const groups = store.cartStoreHermesList.flatMap((group) => {
      const itemList = group.itemList.filter((line) => !gone.includes(line))
      return itemList.length ? { ...group, itemList } : []
    })
    return groups.length ? { ...store, cartStoreHermesList: groups } : []
  })

/** What can't be bought is ticked only to be deleted. */
export function changeChecked(info?: CartInfo) {
  for (const line of invalidLines(info)) line.checked = 0
}

/** The server names the activity and the store once, above their lines; whatever is done to a line names them. */
function nameLines({ cartStoreList, invalidCartStoreList, cartViewList = [] }: CartInfo, ownRefId?: Id) {
  const parts = [{ refId: ownRefId, cartStoreList }, { cartStoreList: invalidCartStoreList }, ...cartViewList]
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

/** Lines that are as they were stay the same objects: only what has changed is drawn again. */
function keepKnownLines(info: CartInfo, before?: CartInfo) {
  const known = new Map([...validLines(before), ...invalidLines(before)].map((line) => [line.itemId, line]))
  const keep = (line: CartItem) => {
    const old = known.get(line.itemId)
    return old && JSON.stringify(old) === JSON.stringify(line) ? old : line
  }
  for (const store of [...storesOf(info), ...(info.invalidCartStoreList ?? [])])
    for (const group of store.cartStoreHermesList) group.itemList = group.itemList.map(keep)
  info.invalidItemList = info.invalidItemList?.map(keep)
}

/** When a flash sale changes the price: at its start, then at its end. */
const changesAt = ({ secondKill }: CartItem) =>
  secondKill && serverTime(secondKill.startTime) > serverNow() ? secondKill.startTime : secondKill?.endTime

export const productOf = ({ parentId, storeMpId }: CartItem | CartPackagePart): Id => parentId ?? storeMpId

const track = (ev: string, line: CartItem) =>
  void useAppStore().userBehaviorTrack({ ev, pri: productOf(line), prm: line.num, store_id: line.storeId })

function createCart(kindNow: () => CartKey, ask = getCartInfoList) {
  const page = usePage()
  const kind = ref(kindNow())
  const store = useCartStore()
  const recordKey = () => JSON.stringify(kind.value)
  const info = ref<CartInfo | undefined>(store.records[recordKey()])
  const isFailed = ref(false)
  /** Why there is nothing to show, where the server says so. */
  const refusal = ref<string>()
  const isEdit = ref(false)
  /** The shopper has changed something, or comes back: the new sum isn't known yet. */
  const isSumOld = ref(!!info.value)

  /** Counts questions and changes: an answer that is older than the newest of them no longer counts. */
  const begin = newestOnly()
  /** One change goes out after the other, and a question after all of them. */
  let sending: Promise<unknown> = Promise.resolve()
  /** Why the last change that has failed was taken back. */
  let failure: unknown

  /** Another cart begins with what was last known of it. */
  function follow() {
    const before = recordKey()
    kind.value = kindNow()
    if (recordKey() !== before) info.value = store.records[recordKey()]
  }

  /** Somebody has logged in: that the cart was empty before no longer holds. */
  watch(
    () => store.records,
    () => {
      if (!validLines(info.value).length && !invalidLines(info.value).length) info.value = undefined
    },
    { flush: 'sync' },
  )

  async function askHere() {
    const { id, cityCode, latitude, longitude, provinceCode, regionCode } = getMapInfo()
    const place = { cityCode, latitude, longitude, provinceCode, regionCode }
    const isTakenAlong = kind.value.businessType === businessTypes.scan
    return ask({ ...kind.value, ...place, userAddressId: isTakenAlong ? undefined : id })
  }

  async function getCartList() {
    const isNewest = begin()
    isFailed.value = false
    const { records } = store // whoever shops here by the time of the answer has records of their own
    try {
      await sending
      follow()
      const { data } = await askHere()
      if (!isNewest()) return
      const next = data ?? { cartSummary: { totalNum: 0, totalAmount: 0 } }
      nameLines(next, kind.value.refId)
      if (!isEdit.value) changeChecked(next)
      keepKnownLines(next, toRaw(info.value))
      info.value = records[recordKey()] = next
      notePrices(
        recordKey(),
        validLines(next)
          .filter(({ packageType }) => !packageType)
          .map((line) => [line, line.hermesPrice || line.price]),
      )
      isSumOld.value = false
      if (page?.isTop.value) forgetShownOn(page.record.name)
      refreshCount()
    } catch (error) {
      if (!isNewest()) return
      isFailed.value = true
      if (info.value) return tellFailure(error) // what is shown stays
      refusal.value = wordsOf(error)
      noteFailure('cart', error)
    }
  }

  reloadAt(() => validLines(info.value).map(changesAt), getCartList)
  onOnline(() => void (isFailed.value && getCartList()))

  /** On the cart's tab, and on the buttons that lead to it. */
  function refreshCount() {
    const { getCount, getCount2 } = useCartStore()
    const { businessType } = kind.value
    if (businessType === businessTypes.scan) return
    const isGroup = businessType === businessTypes.communityGroup
    void (isGroup ? getCount2 : getCount)()
  }

  watch(isEdit, (isOn) => isOn || changeChecked(info.value))

  /** Shows a change at once and sends it. What has come of it is the server's word; a refused one is taken back. */
  async function change(lines: CartItem[], now: Partial<CartItem>, send: () => Promise<unknown>) {
    const isNewest = begin()
    const before = lines.map((line) => ({ ...line }))
    for (const line of lines) Object.assign(line, now)
    isSumOld.value = true
    const sent = sending.then(forSender(send))
    sending = sent.catch(() => {})
    try {
      await sent
    } catch (error) {
      for (const [at, line] of lines.entries()) Object.assign(line, before[at])
      failure = error
      throw error
    } finally {
      if (isNewest()) void getCartList()
    }
  }

  const named = (lines: CartItem[]) => lines.map(({ itemId, refId }) => ({ itemId, refId }))

  /** To be bought, or, in edit mode, to be deleted. */
  const canTick = ({ presell, disable, noGoodsButShow }: CartItem) =>
    isEdit.value ? !presell : !disable && !noGoodsButShow

  /** The box of a line, of a store or of the whole cart. */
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
    const contents = { known: contentsIn(info.value), ask: async () => contentsIn((await askHere()).data ?? undefined) }
    return change([], {}, () => getCartChangeSkuUpdate({ ...kind.value, refId, itemId, detail }, contents))
  }

  async function remove(lines: CartItem[]) {
    const before = info.value!
    const wasEdit = isEdit.value // an empty cart has nothing to edit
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

  /** When nothing that the shopper has changed is on its way. Answers with why some of it was taken back. */
  async function allSent(): Promise<unknown> {
    const [last, known] = [sending, failure]
    await last
    await nextTask() // of several steps, the next goes out when the one before has arrived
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

/** The cart that the parts below show and change. It is empty until `getCartList`. */
export function provideCart(...options: Parameters<typeof createCart>): Cart {
  const cart = createCart(...options)
  provide(key, cart)
  return cart
}

export const useCart = (): Cart => inject(key)!
