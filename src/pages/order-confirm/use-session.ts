import { computed, reactive, ref, shallowRef } from 'vue'
import { requireData } from '@/api/ask'
import {
  addressUpdate,
  deliveryUpdate,
  getCardStoreMpId,
  initOrder,
  invoice,
  payTypeUpdate,
  remarkUpdate,
  type CheckoutResponse,
  type CheckoutInfo,
  type CheckoutParams,
  type CheckoutStore,
  type OrderConfirmParams,
} from '@/api/checkout'
import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import { HermesType } from '@/api/codes/promotion'
import { withCoordinatesInTime } from '@/api/map'
import type { Id, PositionInfo } from '@/api/types'
import { confirm } from '@/hooks'
import { onOnline, onShow, usePage, useRouter } from '@/kit/pages'
import { receivePromisedCoupons } from '@/shop/coupon/promised-coupons'
import { loadOwnMakerNumber, sharerOfGoods } from '@/shop/earning/note-sharer'
import { useLocationStore } from '@/store/modules/location'
import { getMapInfo, setMapInfo } from '@/store/shop'
import { hasLoginExpired, isRefusal, isResponseUnclear, showError } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { guidActivityPlatform } from '@/utils/platform'
import type { ServerReply } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { forSameUser } from '@/utils/sender'
import { withSearchTimeout } from '@/utils/sending'
import {
  findEarlierOrder,
  giveUp,
  keptCheckout,
  mayBeOrdered,
  findAndForgetUnshownOrder,
  type EarlierOrder,
} from './earlier-orders'
import { storesOf, wholeCheckout } from './stores-of'

export type Refusal = Partial<ServerReply>
/** Codes that refuse the whole checkout, not just the latest choice. `useRefusals` handles each of them. */
const checkoutCodes: string[] = Object.values(checkoutRefusals)
const isOfCheckout = (refusal: Refusal) => hasLoginExpired(refusal) || checkoutCodes.includes(String(refusal.code))
/** Codes that refuse the delivery address. */
const addressCodes: string[] = [
  checkoutRefusals.noAddress,
  checkoutRefusals.notSoldThere,
  checkoutRefusals.tooFewThere,
  checkoutRefusals.unsavedPlace,
]
const refusesAddress = ({ code }: Refusal) => addressCodes.includes(String(code))

/**
 * Outcome of a change.
 * - `held up`: the whole checkout was refused. The next checkout may accept the change.
 * - `lost`: no response came, so the server may or may not hold the change.
 */
export type Outcome = 'taken' | 'refused' | 'held up' | 'lost'

type Call<Choice> = (data: CheckoutParams & Choice) => Promise<ServerReply<CheckoutResponse | undefined>>
/**
 * Choice to send, or a function that returns it. The function is called when all earlier changes have ended, so that it
 * can include them.
 */
type Given<Choice> = Choice | (() => Choice | Promise<Choice>)
type Destination = Pick<CheckoutParams, 'receiverId' | 'userAddressId' | 'latitude' | 'longitude'>

/**
 * Whether a call changes neither the sum nor what is shown. Its response is ignored, since it may contain the checkout
 * of a single store, or none at all.
 */
const changesNothing = (call: unknown) => call === remarkUpdate || call === invoice

/**
 * Field of the checkout that each call changes. If the response lacks this field, the checkout is reloaded, since a
 * missing field would keep its old value.
 */
const changed = new Map<unknown, keyof CheckoutResponse>([
  [addressUpdate, 'receiveAddress'],
  [deliveryUpdate, 'deliveryMode'],
  [payTypeUpdate, 'payType'],
])
function isResponseComplete(call: unknown, response?: CheckoutResponse): response is CheckoutResponse {
  const field = changed.get(call)
  return !!(response?.mpList || response?.children) && (!field || !!response[field])
}

/**
 * Keeps the checkout in step with the server: sends each change and shows the response.
 * The server keeps a checkout as a session. After a long pause, it forgets the session. The next `load` then starts a
 * new one and sends all choices again.
 */
export function useSession(purchase: OrderConfirmParams | undefined) {
  const pageId = usePage()!.id
  const router = useRouter()
  const { selfStationId, cartLines: _, ...choice } = purchase ?? {}
  const kind = Number(choice.businessType ?? businessTypes.alone)
  const isAtStation = !!choice.communityGroupHermesId && Number(choice.hermesSubType) === HermesType.communityPickup

  const info = shallowRef<CheckoutInfo>()
  const hasFailed = ref(false)
  /** Latest refusal by the server. */
  const refusal = shallowRef<Refusal>()

  loadOwnMakerNumber()
  const { sessionId, agreed } = keptCheckout(purchase)
  const params = reactive<CheckoutParams>({
    ...choice,
    businessType: kind,
    activityPlatform: Number(choice.activityPlatform ?? guidActivityPlatform),
    // Code of the member who has shared the goods. For a cart, `read` adds the code, since the goods are known only
    // after loading.
    agentShareCode:
      choice.mpList && sharerOfGoods(choice.mpList.map(({ storeMpId, mpId }) => storeMpId ?? mpId)).agentShareCode,
    userAddressId: isAtStation ? selfStationId : choice.userAddressId,
    ...agreed,
    sessionId,
  })

  const changesUnderway = ref(0)
  let last: Promise<unknown> = Promise.resolve()
  /** Runs requests one after another, so that an older response never undoes a newer choice. */
  function inTurn<Result>(act: () => Promise<Result>): Promise<Result> {
    changesUnderway.value++
    const turn = last.then(forSameUser(act)).finally(() => changesUnderway.value--)
    last = turn.catch(() => {})
    return turn
  }
  /** Number of changes that the server hasn't accepted. */
  let failures = 0
  /** Waits until no change is under way. Returns false if one of them wasn't accepted. */
  async function areAllChangesAccepted() {
    const before = failures
    while (changesUnderway.value) await last
    return failures === before
  }

  const currentDestination = () => {
    const { receiverId, userAddressId, latitude, longitude } = params
    return { receiverId, userAddressId, latitude, longitude, location: getMapInfo() }
  }
  /** Delivery address and shopping area that the server has accepted last. `stay` returns to them after a refusal. */
  let acceptedDestination = currentDestination()
  function stay() {
    const { location, ...destination } = acceptedDestination
    const { id } = getMapInfo()
    // The shopper may have chosen another area meanwhile, which stays.
    if (sameId(id, params.userAddressId) && !sameId(id, location.id)) setMapInfo(location)
    Object.assign(params, destination)
  }

  /**
   * Handles a failed request. Undoes the choice of an address that the server refuses. After other refusals, the next
   * load shows whether the address is valid.
   * If no checkout has loaded yet, an unknown refusal undoes the choice, too, since it closes the page.
   */
  function handleError(error: unknown) {
    if (!isRefusal(error)) return showError(error)
    const isLoginExpired = hasLoginExpired(error)
    if (info.value && isLoginExpired) loadOnReturn()
    if (info.value && String(error.code) === checkoutRefusals.noAddress)
      info.value = { ...info.value, receiveAddress: null }
    if (refusesAddress(error) || !(info.value || isOfCheckout(error))) stay()
    refusal.value = isLoginExpired ? undefined : error
  }

  /**
   * Returns the whole checkout from a response. Further requests use the ids of this response, even before it is shown.
   */
  function read(response: CheckoutResponse, former?: CheckoutInfo, isToDelivery = false) {
    const next = wholeCheckout(response, former, isToDelivery)
    const { agentShareCode } = sharerOfGoods(next.mpList.map(({ storeMpId }) => storeMpId))
    const { sessionId = params.sessionId, orderId = params.orderId } = next
    Object.assign(params, { sessionId, orderId, agentShareCode })
    // If no address was sent, the server has chosen one. Its id may be missing.
    if (!isAtStation) params.userAddressId ??= next.receiveAddress?.id
    return next
  }

  async function goodsOfCard() {
    if (kind !== businessTypes.pickingCard || !params.cardCode) return
    const { cardCode } = params
    const { data } = await getCardStoreMpId({ cardCode, areaCode: getMapInfo().regionCode })
    return { cardCode: undefined, mpList: [{ num: 1, ...data, cardCode }] }
  }

  /** Whether the server may hold another checkout than the one that is shown, as after a lost response. */
  const isUnsure = ref(false)
  async function requestCheckout(former = info.value): Promise<void> {
    const goods = await goodsOfCard().catch(async (refusal) => {
      // The server names no goods for a picking card that was already used. This checkout's own order may have used the
      // card, if the order's response was lost.
      const found = params.sessionId && (await initOrder(params).catch((error) => error))
      throw found && (isResponseUnclear(found) || found.data?.orderCode) ? found : refusal
    })
    const request = initOrder({ ...params, ...goods }).then(requireData)
    const { data } = await (mayBeOrdered(params.sessionId) ? withSearchTimeout(request) : request)
    const next = read(data, former)
    isUnsure.value = await goesElsewhere(next)
    if (isUnsure.value) return requestCheckout(next)
    info.value = next
    acceptedDestination = currentDestination()
  }

  /** Adds the coordinates to `params`, since delivery fees may depend on the distance. */
  async function findPoint() {
    const place = minCache.get('location')
    if (!place || !(isAtStation || sameId(place.id, params.userAddressId))) return
    const { latitude, longitude } = await withCoordinatesInTime(place)
    Object.assign(params, { latitude, longitude })
  }
  /**
   * Returns whether the server has chosen an address far from the coordinates that were sent. The checkout is then
   * requested again with the coordinates of that address.
   */
  async function goesElsewhere({ receiveAddress }: CheckoutInfo) {
    const { id } = minCache.get('location') ?? {}
    if (isAtStation || !receiveAddress || (id && sameId(id, params.userAddressId))) return false
    const { latitude, longitude } = await withCoordinatesInTime(receiveAddress)
    const isFar = (one = 0, other = 0) => Math.abs(one - other) > 0.005 // about 500 m
    if (!isFar(latitude, params.latitude) && !isFar(longitude, params.longitude)) return false
    Object.assign(params, { latitude, longitude })
    return true
  }

  /** Asks whether the shopper wants to see an earlier order. If so, opens the order and returns true. */
  async function leavesFor({ orderCode }: EarlierOrder) {
    const content = orderCode ? '您上次的订单已提交，是否先去查看？' : '您上次的订单可能已提交'
    if (!(await confirm({ content, confirmText: '查看订单', cancelText: '继续结算', pageId }))) return false
    await router.replace(orderCode ? { name: 'MyOrderDetail', params: { orderCode } } : { name: 'MyOrderList' })
    return true
  }

  /** Loads the checkout, or reloads it. */
  const open = () =>
    inTurn(async () => {
      hasFailed.value = false
      if (!purchase) return void (refusal.value = { message: '参数错误' })
      try {
        const earlier = await findEarlierOrder(purchase, params.sessionId)
        if (earlier && (await leavesFor(earlier))) return
        await Promise.all([receivePromisedCoupons(), findPoint()])
        const { sessionId } = params
        await requestCheckout().catch(async (error) => {
          if (!isResponseUnclear(error) || !giveUp(params.sessionId)) throw error
          if (await leavesFor({})) return
          params.sessionId = undefined
          await requestCheckout()
        })
        // If the server has started a new session, the old session may have become an order.
        if (params.sessionId === sessionId) return
        const other = findAndForgetUnshownOrder(purchase, params.sessionId) ?? (giveUp(sessionId) ? {} : undefined)
        if (other) await leavesFor(other)
      } catch (error) {
        hasFailed.value = !info.value
        handleError(error)
      }
    })

  onOnline(() => void (hasFailed.value && !refusal.value && load()))

  /** Loads the checkout for the shopper's current area. Pickup stations and bargains keep their own address. */
  function loadForPlace() {
    if (!isAtStation && kind !== businessTypes.bargain) params.userAddressId = minCache.get('location')?.id
    return load()
  }

  /** Sends a choice for the whole checkout or, with `store`, for one store's part. */
  const put = <Choice extends object>(call: Call<Choice>, choice: Given<Choice>, store?: CheckoutStore) =>
    inTurn(async (): Promise<Outcome> => {
      // The server may have replaced an expired session. The store's part then has another order id, or is gone with
      // its goods.
      const part = store && storesOf(info.value).find(({ key }) => key === store.key)
      if (store && info.value && !part) return 'refused'
      const own = { orderId: part?.orderId ?? params.orderId }
      const given = typeof choice === 'function' ? await choice() : choice
      try {
        const { data } = await call({ ...params, mpList: undefined, ...own, ...given })
        if (changesNothing(call)) return 'taken'
        if (isResponseComplete(call, data)) info.value = read(data, info.value, call === deliveryUpdate)
        else {
          isUnsure.value = true
          await requestCheckout().catch(handleError)
        }
        return 'taken'
      } catch (error) {
        failures++
        handleError(error)
        if (isRefusal(error) && !isOfCheckout(error)) return 'refused'
        isUnsure.value = true
        return isRefusal(error) ? 'held up' : 'lost'
      }
    })

  let choices: (() => Promise<unknown>)[] = []
  /** Registers a choice that has to be sent again after the server has forgotten the checkout. */
  const chooseAnew = (choose: () => Promise<unknown>) => void choices.push(choose)
  /**
   * Sends a choice by `put`, and sends it again after the server has forgotten the checkout. Returns whether the server
   * has accepted it.
   */
  async function change<Choice extends object>(call: Call<Choice>, choice: Given<Choice>, store?: CheckoutStore) {
    const isAccepted = (await put(call, choice, store)) === 'taken'
    if (isAccepted) chooseAnew(() => change(call, choice, store))
    return isAccepted
  }

  /**
   * Changes the delivery address, the pickup station or the person who picks up the goods. Sends the change by `put`,
   * and adds the new id to `params`. All further requests then contain it, also those of the next session.
   */
  async function move<Choice extends object>(
    call: Call<Choice>,
    choice: Choice,
    destination: Destination,
    address?: PositionInfo,
  ) {
    const outcome = await put(call, async () => {
      Object.assign(params, destination)
      if (address) void useLocationStore().shopAt(address)
      await findPoint()
      return choice
    })
    if (outcome === 'refused') stay()
    else if (outcome === 'taken') acceptedDestination = currentDestination()
  }

  /**
   * Removes a deleted address from the checkout. This waits for responses that are still on their way, since they may
   * contain the address.
   * An address that is shown without an id may be the deleted one, so it is removed, too.
   */
  const forgetAddress = (id: Id) =>
    inTurn(async () => {
      const field = isAtStation ? 'receiverId' : 'userAddressId'
      if (sameId(params[field] ?? info.value?.receiveAddress?.id ?? id, id)) {
        params[field] = undefined
        if (info.value) info.value = { ...info.value, receiveAddress: undefined }
      }
      acceptedDestination = currentDestination()
    })

  /**
   * Loads the checkout. After a long pause, the server has forgotten the old checkout: all choices are then sent again.
   */
  async function load() {
    const { sessionId } = params
    await open()
    if (params.sessionId === sessionId) return
    const made = choices
    choices = []
    await Promise.all(made.map((choose) => choose()))
  }

  let hasLeft = false
  /**
   * Makes the checkout reload when the shopper returns to it. For example, they may have added a gift card, edited an
   * address or logged in again meanwhile.
   */
  const loadOnReturn = () => void (hasLeft = true)
  onShow(() => {
    if (hasLeft) void load()
    hasLeft = false
  })

  return {
    kind,
    isAtStation,
    info,
    params,
    hasFailed,
    refusal,
    handleError,
    isChanging: computed(() => changesUnderway.value > 0),
    isUnsure,
    areAllChangesAccepted,
    load,
    loadForPlace,
    loadOnReturn,
    put,
    change,
    move,
    forgetAddress,
    chooseAnew,
  }
}

export type Session = ReturnType<typeof useSession>
