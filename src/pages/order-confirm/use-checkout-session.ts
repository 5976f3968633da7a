import { computed, reactive, ref, shallowRef } from 'vue'
import { requireData } from '@/api/requests'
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
import { receivePromisedCoupons, waitForCartCoupons } from '@/shop/coupon/promised-coupons'
import { loadOwnMakerNumber, sharerOfGoods } from '@/shop/earning/sharers'
import { useLocationStore } from '@/store/modules/location'
import { getMapInfo, setMapInfo } from '@/store/shop'
import { hasLoginExpired, isRefusal, isResponseUnclear, showError } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { guidActivityPlatform } from '@/utils/platform'
import type { ServerReply } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { forSameUser } from '@/utils/current-user'
import { withSearchTimeout } from '@/utils/sending'
import {
  findEarlierOrder,
  forgetIfOutcomeUnknown,
  savedCheckoutFor,
  mayHaveBecomeOrder,
  findAndForgetUnshownOrder,
  type EarlierOrder,
} from './earlier-orders'
import { checkoutStoresOf, checkoutFromResponse } from './checkout-from-response'

export type RefusedResponse = Partial<ServerReply>
/**
 * Codes by which the server refuses the whole checkout, not just the latest choice. `useRefusals` handles each of them.
 */
const checkoutCodes: string[] = Object.values(checkoutRefusals)
const refusesCheckout = (refusal: RefusedResponse) =>
  hasLoginExpired(refusal) || checkoutCodes.includes(String(refusal.code))
/** Codes by which the server refuses the delivery address. */
const addressCodes: string[] = [
  checkoutRefusals.noAddress,
  checkoutRefusals.notSoldThere,
  checkoutRefusals.tooFewThere,
  checkoutRefusals.unsavedPlace,
]
const refusesAddress = ({ code }: RefusedResponse) => addressCodes.includes(String(code))

/**
 * Outcome of a change to the checkout.
 * - `held up`: the whole checkout was refused. The next checkout may accept the change.
 * - `lost`: no response came, so the server may or may not hold the change.
 */
export type ChangeOutcome = 'taken' | 'refused' | 'held up' | 'lost'

type ChangeRequest<Choice> = (data: CheckoutParams & Choice) => Promise<ServerReply<CheckoutResponse | undefined>>
/**
 * Choice to send, or a function that returns the choice. The function is called when all earlier changes have ended, so
 * that the choice can include them.
 */
type ChoiceOrGetter<Choice> = Choice | (() => Choice | Promise<Choice>)
type Destination = Pick<CheckoutParams, 'receiverId' | 'userAddressId' | 'latitude' | 'longitude'>

/**
 * Whether a call changes neither the sum nor what is shown. Its response is ignored, since it may contain the checkout
 * of a single store, or none at all.
 */
const leavesCheckoutUnchanged = (call: unknown) => call === remarkUpdate || call === invoice

/**
 * Field of the checkout that each call changes. If the response lacks this field, the checkout is reloaded, since a
 * missing field would keep its old value.
 */
const fieldByRequest = new Map<unknown, keyof CheckoutResponse>([
  [addressUpdate, 'receiveAddress'],
  [deliveryUpdate, 'deliveryMode'],
  [payTypeUpdate, 'payType'],
])
function isResponseComplete(call: unknown, response?: CheckoutResponse): response is CheckoutResponse {
  const field = fieldByRequest.get(call)
  return !!(response?.mpList || response?.children) && (!field || !!response[field])
}

/**
 * Keeps the checkout in step with the server: sends each change and shows the response.
 * The server keeps a checkout as a session. After a long pause, it forgets the session. The next `load` then starts a
 * new one and sends all choices again.
 */
export function useCheckoutSession(purchase: OrderConfirmParams | undefined) {
  const pageId = usePage()!.id
  const router = useRouter()
  const { selfStationId, cartLines: _, ...choice } = purchase ?? {}
  const kind = Number(choice.businessType ?? businessTypes.alone)
  const isAtStation = !!choice.communityGroupHermesId && Number(choice.hermesSubType) === HermesType.communityPickup

  const info = shallowRef<CheckoutInfo>()
  const hasFailed = ref(false)
  /** Latest refusal by the server. */
  const refusal = shallowRef<RefusedResponse>()

  loadOwnMakerNumber()
  const { sessionId, agreed } = savedCheckoutFor(purchase)
  const params = reactive<CheckoutParams>({
    ...choice,
    businessType: kind,
    activityPlatform: Number(choice.activityPlatform ?? guidActivityPlatform),
    // Code of the member who has shared the goods. For a cart, `readCheckout` adds the code, since the goods are known
    // only after loading.
    agentShareCode:
      choice.mpList && sharerOfGoods(choice.mpList.map(({ storeMpId, mpId }) => storeMpId ?? mpId)).agentShareCode,
    userAddressId: isAtStation ? selfStationId : choice.userAddressId,
    ...agreed,
    sessionId,
  })

  const changesUnderway = ref(0)
  let latestRequest: Promise<unknown> = Promise.resolve()
  /** Runs requests one after another, so that an older response never undoes a newer choice. */
  function runInTurn<Result>(task: () => Promise<Result>): Promise<Result> {
    changesUnderway.value++
    const request = latestRequest.then(forSameUser(task)).finally(() => changesUnderway.value--)
    latestRequest = request.catch(() => {})
    return request
  }
  /** Number of changes that the server hasn't accepted. */
  let failureCount = 0
  /** Waits until no change is under way. Returns false if one of them wasn't accepted. */
  async function areAllChangesAccepted() {
    const failuresBefore = failureCount
    while (changesUnderway.value) await latestRequest
    return failureCount === failuresBefore
  }

  const currentDestination = () => {
    const { receiverId, userAddressId, latitude, longitude } = params
    return { receiverId, userAddressId, latitude, longitude, location: getMapInfo() }
  }
  /**
   * Delivery address and shopping area that the server has accepted last. `restoreDestination` returns to them after a
   * refusal.
   */
  let acceptedDestination = currentDestination()
  function restoreDestination() {
    const { location, ...destination } = acceptedDestination
    const { id } = getMapInfo()
    // If the shopper has chosen another area meanwhile, that area stays.
    if (sameId(id, params.userAddressId) && !sameId(id, location.id)) setMapInfo(location)
    Object.assign(params, destination)
  }

  /**
   * Handles a failed request. If the server refuses the chosen address, the previous address is restored. After other
   * refusals, the chosen address stays, since the next load shows whether it is valid. Exception: if no checkout has
   * loaded yet, a refusal with an unknown code closes the page, so the previous address is restored, too.
   */
  function handleError(error: unknown) {
    if (!isRefusal(error)) return showError(error)
    const isLoginExpired = hasLoginExpired(error)
    if (info.value && isLoginExpired) loadOnReturn()
    if (info.value && String(error.code) === checkoutRefusals.noAddress)
      info.value = { ...info.value, receiveAddress: null }
    if (refusesAddress(error) || !(info.value || refusesCheckout(error))) restoreDestination()
    refusal.value = isLoginExpired ? undefined : error
  }

  /**
   * Returns the whole checkout from a response. Further requests use the ids of this response, even before the checkout
   * is shown.
   */
  function readCheckout(response: CheckoutResponse, former?: CheckoutInfo, isToDelivery = false) {
    const next = checkoutFromResponse(response, former, isToDelivery)
    const { agentShareCode } = sharerOfGoods(next.mpList.map(({ storeMpId }) => storeMpId))
    const { sessionId = params.sessionId, orderId = params.orderId } = next
    Object.assign(params, { sessionId, orderId, agentShareCode })
    // If no address was sent, the server has chosen an address. Its id is sent from now on, but may be missing in the
    // response.
    if (!isAtStation) params.userAddressId ??= next.receiveAddress?.id
    return next
  }

  async function loadGoodsOfCard() {
    if (kind !== businessTypes.pickingCard || !params.cardCode) return
    const { cardCode } = params
    const { data } = await getCardStoreMpId({ cardCode, areaCode: getMapInfo().regionCode })
    return { cardCode: undefined, mpList: [{ num: 1, ...data, cardCode }] }
  }

  /** Whether the checkout on the server may differ from the one on the screen, as after a lost response. */
  const mayBeOutOfSync = ref(false)
  async function requestCheckout(former = info.value): Promise<void> {
    const goods = await loadGoodsOfCard().catch(async (refusal) => {
      // If a picking card, which is a prepaid card for certain goods, was already used, the server returns no goods for
      // it. This checkout's own order may have used the card, if the response to the order was lost.
      const orderResponse = params.sessionId && (await initOrder(params).catch((error) => error))
      throw orderResponse && (isResponseUnclear(orderResponse) || orderResponse.data?.orderCode)
        ? orderResponse
        : refusal
    })
    const request = initOrder({ ...params, ...goods }).then(requireData)
    const { data } = await (mayHaveBecomeOrder(params.sessionId) ? withSearchTimeout(request) : request)
    const next = readCheckout(data, former)
    mayBeOutOfSync.value = await correctFarCoordinates(next)
    if (mayBeOutOfSync.value) return requestCheckout(next)
    info.value = next
    acceptedDestination = currentDestination()
  }

  /** Adds the coordinates to `params`, since delivery fees may depend on the distance. */
  async function updateCoordinates() {
    const place = minCache.get('location')
    if (!place || !(isAtStation || sameId(place.id, params.userAddressId))) return
    const { latitude, longitude } = await withCoordinatesInTime(place)
    Object.assign(params, { latitude, longitude })
  }
  /**
   * Returns whether the server has chosen an address far from the coordinates that were sent. The checkout is then
   * requested again with the coordinates of that address.
   */
  async function correctFarCoordinates({ receiveAddress }: CheckoutInfo) {
    const { id } = minCache.get('location') ?? {}
    if (isAtStation || !receiveAddress || (id && sameId(id, params.userAddressId))) return false
    const { latitude, longitude } = await withCoordinatesInTime(receiveAddress)
    const areFarApart = (one = 0, other = 0) => Math.abs(one - other) > 0.005 // about 500 m
    if (!areFarApart(latitude, params.latitude) && !areFarApart(longitude, params.longitude)) return false
    Object.assign(params, { latitude, longitude })
    return true
  }

  /** Asks whether the shopper wants to see an earlier order. If so, opens the order and returns true. */
  async function offerEarlierOrder({ orderCode }: EarlierOrder) {
    const content = orderCode ? '您上次的订单已提交，是否先去查看？' : '您上次的订单可能已提交'
    if (!(await confirm({ content, confirmText: '查看订单', cancelText: '继续结算', pageId }))) return false
    await router.replace(orderCode ? { name: 'MyOrderDetail', params: { orderCode } } : { name: 'MyOrderList' })
    return true
  }

  /**
   * Loads or reloads the checkout. Unlike `load`, doesn't send the earlier choices again if the server has started a
   * new session.
   */
  const loadWithoutChoices = () =>
    runInTurn(async () => {
      hasFailed.value = false
      if (!purchase) return void (refusal.value = { message: '参数错误' })
      try {
        const earlier = await findEarlierOrder(purchase, params.sessionId)
        if (earlier && (await offerEarlierOrder(earlier))) return
        await Promise.all([receivePromisedCoupons(), purchase.cartLines && waitForCartCoupons(), updateCoordinates()])
        const { sessionId } = params
        await requestCheckout().catch(async (error) => {
          if (!isResponseUnclear(error) || !forgetIfOutcomeUnknown(params.sessionId)) throw error
          if (await offerEarlierOrder({})) return
          params.sessionId = undefined
          await requestCheckout()
        })
        // If the server has started a new session, the old session may have become an order.
        if (params.sessionId === sessionId) return
        const unshownOrder =
          findAndForgetUnshownOrder(purchase, params.sessionId) ?? (forgetIfOutcomeUnknown(sessionId) ? {} : undefined)
        if (unshownOrder) await offerEarlierOrder(unshownOrder)
      } catch (error) {
        hasFailed.value = !info.value
        handleError(error)
      }
    })

  onOnline(() => void (hasFailed.value && !refusal.value && load()))

  /**
   * Loads the checkout for the shopper's current area. Orders for a pickup station, or of the type `bargain`, keep
   * their own address.
   */
  function loadForPlace() {
    if (!isAtStation && kind !== businessTypes.bargain) params.userAddressId = minCache.get('location')?.id
    return load()
  }

  /** Sends a choice for the whole checkout or, with `store`, for one store's part. */
  const sendChange = <Choice extends object>(
    call: ChangeRequest<Choice>,
    choice: ChoiceOrGetter<Choice>,
    store?: CheckoutStore,
  ) =>
    runInTurn(async (): Promise<ChangeOutcome> => {
      // The server may have replaced an expired session. In the new session, the store's part has another order id, or
      // is missing if its goods are gone.
      const part = store && checkoutStoresOf(info.value).find(({ key }) => key === store.key)
      if (store && info.value && !part) return 'refused'
      const ids = { orderId: part?.orderId ?? params.orderId }
      const changeToSend = typeof choice === 'function' ? await choice() : choice
      try {
        const { data } = await call({ ...params, mpList: undefined, ...ids, ...changeToSend })
        if (leavesCheckoutUnchanged(call)) return 'taken'
        if (isResponseComplete(call, data)) info.value = readCheckout(data, info.value, call === deliveryUpdate)
        else
          await requestCheckout().catch((error) => {
            mayBeOutOfSync.value = true
            handleError(error)
          })
        return 'taken'
      } catch (error) {
        failureCount++
        handleError(error)
        if (isRefusal(error) && !refusesCheckout(error)) return 'refused'
        mayBeOutOfSync.value = true
        return isRefusal(error) ? 'held up' : 'lost'
      }
    })

  let choicesToRepeat: (() => Promise<unknown>)[] = []
  /** Registers a choice that has to be sent again after the server has forgotten the checkout. */
  const repeatInNewSession = (sendChoice: () => Promise<unknown>) => void choicesToRepeat.push(sendChoice)
  /**
   * Sends a choice by `sendChange`, and sends it again after the server has forgotten the checkout. Returns whether the
   * server has accepted it.
   */
  async function change<Choice extends object>(
    call: ChangeRequest<Choice>,
    choice: ChoiceOrGetter<Choice>,
    store?: CheckoutStore,
  ) {
    const isAccepted = (await sendChange(call, choice, store)) === 'taken'
    if (isAccepted) repeatInNewSession(() => change(call, choice, store))
    return isAccepted
  }

  /**
   * Changes the delivery address, the pickup station or the person who picks up the goods. All further requests contain
   * the new id, also those of the next session.
   */
  async function changeDestination<Choice extends object>(
    call: ChangeRequest<Choice>,
    choice: Choice,
    destination: Destination,
    address?: PositionInfo,
  ) {
    const outcome = await sendChange(call, async () => {
      Object.assign(params, destination)
      if (address) void useLocationStore().shopAt(address)
      await updateCoordinates()
      return choice
    })
    if (outcome === 'refused') restoreDestination()
    else if (outcome === 'taken') acceptedDestination = currentDestination()
  }

  /**
   * Removes a deleted address from the checkout. This waits for responses that are still on their way, since they may
   * contain the address. An address that is shown without an id is removed, too, since it may be the deleted one.
   */
  const removeDeletedAddress = (id: Id) =>
    runInTurn(async () => {
      const field = isAtStation ? 'receiverId' : 'userAddressId'
      if (sameId(params[field] ?? info.value?.receiveAddress?.id ?? id, id)) {
        params[field] = isAtStation ? undefined : minCache.get('location')?.id
        if (info.value) info.value = { ...info.value, receiveAddress: undefined }
      }
      acceptedDestination = currentDestination()
    })

  /**
   * Loads the checkout. If the server has forgotten the old checkout, as after a long pause, sends all earlier choices
   * again.
   */
  async function load() {
    const { sessionId } = params
    await loadWithoutChoices()
    if (params.sessionId === sessionId) return
    const earlierChoices = choicesToRepeat
    choicesToRepeat = []
    await Promise.all(earlierChoices.map((sendChoice) => sendChoice()))
  }

  let reloadsOnShow = false
  /**
   * Makes the checkout reload when the shopper returns to it. For example, they may have added a gift card, edited an
   * address or logged in again meanwhile.
   */
  const loadOnReturn = () => void (reloadsOnShow = true)
  onShow(() => {
    if (reloadsOnShow) void load()
    reloadsOnShow = false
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
    mayBeOutOfSync,
    areAllChangesAccepted,
    load,
    loadForPlace,
    loadOnReturn,
    sendChange,
    change,
    changeDestination,
    removeDeletedAddress,
    repeatInNewSession,
  }
}

export type CheckoutSession = ReturnType<typeof useCheckoutSession>
