import { computed, inject, nextTick, provide, reactive, ref, shallowRef, type InjectionKey } from 'vue'
import {
  addressUpdate,
  getCardStoreMpId,
  initOrder,
  remarkUpdate,
  type CheckoutInfo,
  type CheckoutParams,
  type CheckoutStore,
  type DeliveryMode,
  type OrderConfirmParams,
} from '@/api/checkout'
import { HermesType } from '@/api/hermes-type'
import type { Id } from '@/api/types'
import { confirm, usePageAnswer } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { onOnline, usePage, useRoute, useRouter, type Query } from '@/kit/pages'
import { takePromisedCoupons } from '@/shop/coupon/promised-coupons'
import { sharerOf } from '@/shop/earning/note-sharer'
import { useAppStore } from '@/store/modules/app'
import { useCartStore } from '@/store/modules/cart'
import { useLocationStore } from '@/store/modules/location'
import { businessTypes, shoppingPlace } from '@/store/shop'
import { noteFailure, tellFailure } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { guidActivityPlatform } from '@/utils/platform'
import type { ServerReply } from '@/utils/request/min-request'

export type Refusal = Partial<ServerReply> & { isOfSubmission?: boolean }
/** The server has said no. After anything else nobody knows whether it has done what it was asked. */
export const isRefusal = (error: unknown): error is Refusal => (error as Refusal | undefined)?.code !== undefined

export const pickupInStore = '24'
/** The same delivery has the same key. */
export const deliveryKey = ({ code, subCode }: Pick<DeliveryMode, 'code' | 'subCode'>) => `${code}-${subCode || 0}`

/** An address holds only texts; the cache holds the record as it was handed over. */
function handedOver({ mpList, ...query }: Query): OrderConfirmParams | undefined {
  if (!mpList && !Object.keys(query).length) return minCache.get('OrderConfirmParams')
  return { ...query, ...(mpList && { mpList: [mpList].flat() }) }
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** What is bought next is another purchase, even of the same goods. */
let orderedLast: string | undefined
/** Ordered after its page was left: who buys the same again may have missed the word of it, or want more. */
let missed: { ut?: string; purchase?: OrderConfirmParams; sessionId?: string; orderCode: string } | undefined
/** Under way also when its page was left. */
let submission: Promise<unknown> | undefined

/** The server keeps the checkout: each change is sent, and what it answers is shown. */
function createCheckout() {
  const pageId = usePage()!.id
  const router = useRouter()
  const purchase = handedOver(useRoute().value)
  const { selfStationId, cartLines: _, ...choice } = purchase ?? {}
  const kind = Number(choice.businessType ?? businessTypes.alone)
  const isAtStation = !!choice.communityGroupHermesId && Number(choice.hermesSubType) === HermesType.communityPickup

  const info = shallowRef<CheckoutInfo>()
  const hasFailed = ref(false)
  /** What the server refused last. */
  const refusal = shallowRef<Refusal>()

  const kept = minCache.get('keptCheckout')
  const params = reactive<CheckoutParams>({
    ...choice,
    businessType: kind,
    activityPlatform: Number(choice.activityPlatform ?? guidActivityPlatform),
    agentShareCode: sharerOf((choice.mpList ?? []).map(({ storeMpId, mpId }) => storeMpId ?? mpId)).agentShareCode,
    sessionId: kept && kept.sessionId !== orderedLast && isSame(kept.purchase, purchase) ? kept.sessionId : undefined,
    userAddressId: isAtStation ? selfStationId : choice.userAddressId,
  })

  const changesUnderway = ref(0)
  let last: Promise<unknown> = Promise.resolve()
  /** One after another, so that an older answer never undoes a newer choice. */
  function inTurn<Result>(act: () => Promise<Result>): Promise<Result> {
    changesUnderway.value++
    const turn = last.then(act).finally(() => changesUnderway.value--)
    last = turn.catch(() => {})
    return turn
  }

  function take(next: CheckoutInfo) {
    info.value = next
    hasAgreedToDeposit.value = false
    const { agentShareCode } = sharerOf(next.mpList.map(({ storeMpId }) => storeMpId))
    Object.assign(params, { sessionId: next.sessionId, orderId: next.orderId, agentShareCode })
    if (next.receiveAddress && !isAtStation) params.userAddressId = next.receiveAddress.id
  }

  async function goodsOfCard() {
    if (kind !== businessTypes.pickingCard || !params.cardCode) return
    const { cardCode } = params
    const { data } = await getCardStoreMpId({ cardCode, areaCode: shoppingPlace().regionCode })
    return { cardCode: undefined, mpList: [{ num: 1, ...data, cardCode }] }
  }

  /** A lost answer may have changed the checkout: what is shown is no longer sure. */
  let isUnsure = false
  async function ask() {
    const goods = await goodsOfCard().catch(async (refusal) => {
      // A used card names no goods any more. It may be this checkout's order that has used it, and whose answer got lost.
      const found = params.sessionId && (await initOrder(params, { hideErrorMessage: true }).catch((error) => error))
      throw found?.data?.orderCode ? found : refusal
    })
    const { data } = await initOrder({ ...params, ...goods }, { hideErrorMessage: true })
    take(data)
    isUnsure = false
  }

  /** Of another purchase, which was sent and never answered, or whose answer was missed. Its goods may be the same. */
  async function findEarlierOrder(): Promise<string | undefined> {
    await submission
    const isTheirs = missed?.ut === minCache.get('ut')
    if (missed && isTheirs && missed.sessionId !== params.sessionId && isSame(missed.purchase, purchase)) {
      const { orderCode } = missed
      missed = undefined
      return orderCode
    }
    const { sessionId, isSent, purchase: earlier } = minCache.get('keptCheckout') ?? {}
    if (!isSent || sessionId === params.sessionId) return
    const reply = await initOrder({ ...earlier, sessionId }, { hideErrorMessage: true }).catch((error) => {
      if (!isRefusal(error)) throw error
      return error
    })
    minCache.delete('keptCheckout')
    return reply.data?.orderCode
  }

  /** At first, or anew. */
  const open = () =>
    inTurn(async () => {
      hasFailed.value = false
      if (!purchase) return void (refusal.value = { message: '参数错误' })
      try {
        const orderCode = await findEarlierOrder()
        const question = {
          content: '您上次的订单已提交，是否先去查看？',
          confirmText: '查看订单',
          cancelText: '继续结算',
        }
        if (orderCode && (await confirm({ ...question, pageId })))
          return void (await router.replace({ name: 'MyOrderDetail', params: { orderCode } }))
        await takePromisedCoupons()
        await ask()
      } catch (error) {
        hasFailed.value = !info.value
        if (isRefusal(error)) refusal.value = error
        else tellFailure(error)
      }
    })

  onOnline(() => void (hasFailed.value && !refusal.value && load()))

  /** For the place where the shopper shops; a station and a bargain keep their own. */
  function loadForPlace() {
    const { id, latitude, longitude } = minCache.get('location') ?? {}
    Object.assign(params, { latitude, longitude })
    if (!isAtStation && kind !== businessTypes.bargain) params.userAddressId = id
    return load()
  }

  type Send = (params: CheckoutParams) => Promise<ServerReply<CheckoutInfo>>
  /** Tells whether the server has taken it. */
  const put = (send: Send) =>
    inTurn(async () => {
      try {
        take((await send({ ...params, mpList: undefined })).data)
        return true
      } catch (error) {
        isUnsure ||= !isRefusal(error)
        if (isRefusal(error)) refusal.value = error
        else tellFailure(error)
        return false
      }
    })

  let choices: Send[] = []
  async function change(send: Send) {
    const isTaken = await put(send)
    if (isTaken) choices.push(send)
    return isTaken
  }

  /** The server forgets a checkout that is left for long: all that was chosen is sent once more. */
  async function load() {
    const { sessionId } = params
    await open()
    if (params.sessionId === sessionId) return
    await nextTick() // each store's part knows its new order
    const made = choices
    choices = []
    await Promise.all(made.map(change))
  }

  /** A checkout that isn't split holds one choice of delivery, invoice and note for the goods of all its stores. */
  const stores = computed<CheckoutStore[]>(() => {
    const whole = info.value
    if (!whole) return []
    if (whole.children?.length) return whole.children
    const ids = new Set(whole.mpList.map(({ storeId }) => String(storeId)))
    if (ids.size < 2) return [whole]
    return [...ids].map((id) => {
      const mpList = whole.mpList.filter(({ storeId }) => String(storeId) === id)
      const [{ storeId, storeName }] = mpList
      return { ...whole, mpList, storeId, storeName: id === String(whole.storeId) ? whole.storeName : storeName }
    })
  })

  const keep = (isSent?: boolean) =>
    minCache.set('keptCheckout', { purchase: purchase!, sessionId: info.value!.sessionId!, isSent })

  /** Until the server has answered, nobody knows whether an order has come of it: the next checkout has to ask. */
  function placeOrder<Reply>(send: (sessionId: string) => Promise<Reply>): Promise<Reply> {
    const sessionId = info.value!.sessionId!
    keep(true)
    const answer = send(sessionId)
    const settle = () => void (minCache.get('keptCheckout')?.sessionId === sessionId && keep())
    submission = answer.then(settle, (error) => void (isRefusal(error) && settle()))
    return answer
  }

  /** A reload that has begun meanwhile still comes back to the checkout, and must find its order. */
  function forget(missedOrder?: string) {
    const { sessionId } = params
    if (!missedOrder) missed = undefined
    else if (orderedLast !== sessionId) missed = { ut: minCache.get('ut'), purchase, sessionId, orderCode: missedOrder }
    orderedLast = sessionId
    setTimeout(() => minCache.get('keptCheckout')?.sessionId === sessionId && minCache.delete('keptCheckout'), 5000)
  }

  /** For the badge, when lines have left the cart. */
  function countCart() {
    if (purchase?.mpList) return
    const cart = useCartStore()
    const counted = kind === businessTypes.communityGroup ? cart.getCount2() : cart.getCount()
    counted.catch((error) => noteFailure('cart count', error))
  }

  /** What the member's own money pays: points, commission, cards and wallet. */
  const ownMoney = computed(() => {
    const { pointShare, commissionAmount = 0, giftCardAmount = 0, walletAmount = 0 } = info.value ?? {}
    return (pointShare?.usedMoney ?? 0) + commissionAmount + giftCardAmount + walletAmount
  })

  /** A pre-sale's deposit that isn't given back. The buyer agrees anew to what each change has made of it. */
  const isDepositKept = computed(
    () => kind === businessTypes.deposit && info.value?.mpList[0]?.presell?.depositRefundable !== 1,
  )
  const hasAgreedToDeposit = ref(false)

  /** In the store itself; for that the buyer agrees to its terms. */
  const isPickedUp = computed(() => info.value?.deliveryMode.code === pickupInStore)
  const hasAgreedToPickup = ref(false)

  // What is typed stays until the server holds it.
  const notes = reactive(new Map<string, string>())
  const noteOf = ({ storeId, note }: CheckoutStore) => notes.get(String(storeId)) ?? note ?? ''
  const writeNote = ({ storeId }: CheckoutStore, note: string) => void notes.set(String(storeId), note)
  async function saveNote(store: CheckoutStore) {
    const note = noteOf(store)
    if (note === (store.note ?? '')) return true
    return put((params) => remarkUpdate({ ...params, orderId: store.orderId, note }))
  }

  /**
   * Whether what the shopper sees is all that the server holds, so that it can be ordered. A sum that has changed under
   * the finger is seen first.
   */
  async function isSettled(isOld = false) {
    const sum = () => [info.value?.finalAmount, info.value?.needTotalPoint].join()
    const shown = sum()
    const isSaving = changesUnderway.value > 0
    if ((await last) === false && isSaving) return false
    for (const { storeId } of stores.value) {
      const store = stores.value.find((one) => one.storeId === storeId)
      if (store && !(await saveNote(store))) return false
    }
    if (isUnsure || isOld) await load()
    if (isUnsure) return false
    if (sum() !== shown) showToast({ title: '订单金额有变化，请确认后提交' })
    return sum() === shown
  }

  const askOn = usePageAnswer('selectAddress', async (chosen) => {
    const isPerson = !!chosen.is_consignee
    const shopThere = () => void (isPerson || useLocationStore().shopAt(chosen))
    if (info.value) {
      const choice = { receiverId: chosen.id!, ...(!isPerson && { userAddressId: chosen.id }) }
      const isTaken = await change((params) => addressUpdate({ ...params, ...choice }))
      if (isTaken) shopThere()
      return
    }
    shopThere()
    if (isPerson) params.receiverId = chosen.id
    await loadForPlace()
  })
  const chooseAddress = () => askOn({ name: 'MyAddress', params: { type: 'select' } })
  const choosePerson = () =>
    askOn({ name: 'MyConsignee', params: { type: 'select', chooseId: info.value?.receiveAddress?.id } })

  const track = (ev: string, oid?: Id) => {
    const { totalAmount: otp = 0, freight: sp = 0 } = info.value ?? {}
    void useAppStore().userBehaviorTrack({ ev, oid, otp, sp })
  }

  return reactive({
    purchase,
    kind,
    isAtStation,
    info,
    params,
    stores,
    keep,
    placeOrder,
    forget,
    countCart,
    ownMoney,
    isDepositKept,
    hasAgreedToDeposit,
    isPickedUp,
    hasAgreedToPickup,
    hasFailed,
    refusal,
    isChanging: computed(() => changesUnderway.value > 0),
    load,
    loadForPlace,
    change,
    noteOf,
    writeNote,
    saveNote,
    isSettled,
    chooseAddress,
    choosePerson,
    track,
  })
}

export type Checkout = ReturnType<typeof createCheckout>
const key: InjectionKey<Checkout> = Symbol('checkout')

/** The checkout that the parts below show and change. It is empty until `loadForPlace`. */
export function provideCheckout(): Checkout {
  const checkout = createCheckout()
  provide(key, checkout)
  return checkout
}

export const useCheckout = (): Checkout => inject(key)!
