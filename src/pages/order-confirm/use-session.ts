import { computed, reactive, ref, shallowRef } from 'vue'
import { orFail } from '@/api/ask'
import {
  addressUpdate,
  deliveryUpdate,
  getCardStoreMpId,
  initOrder,
  invoice,
  payTypeUpdate,
  remarkUpdate,
  type CheckoutAnswer,
  type CheckoutInfo,
  type CheckoutParams,
  type CheckoutStore,
  type OrderConfirmParams,
} from '@/api/checkout'
import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import { HermesType } from '@/api/codes/promotion'
import { withPointInTime } from '@/api/map'
import type { Id, PositionInfo } from '@/api/types'
import { confirm } from '@/hooks'
import { onOnline, onShow, usePage, useRouter } from '@/kit/pages'
import { takePromisedCoupons } from '@/shop/coupon/promised-coupons'
import { askOwnNumber, sharerOf } from '@/shop/earning/note-sharer'
import { useLocationStore } from '@/store/modules/location'
import { getMapInfo, setMapInfo } from '@/store/shop'
import { hasLoginEnded, isRefusal, isUnclear, tellFailure } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { guidActivityPlatform } from '@/utils/platform'
import type { ServerReply } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { forSender } from '@/utils/sender'
import { waitFor } from '@/utils/sending'
import { findEarlierOrder, giveUp, keptCheckout, mayBeOrdered, takeUntold, type EarlierOrder } from './earlier-orders'
import { storesOf, wholeCheckout } from './stores-of'

export type Refusal = Partial<ServerReply>
/** With these the checkout itself is refused, whatever was chosen last. `useRefusals` knows a way on from each. */
const checkoutCodes: string[] = Object.values(checkoutRefusals)
const isOfCheckout = (refusal: Refusal) => hasLoginEnded(refusal) || checkoutCodes.includes(String(refusal.code))
/** Nothing can be sent to that place. */
const placeCodes: string[] = [
  checkoutRefusals.noAddress,
  checkoutRefusals.notSoldThere,
  checkoutRefusals.tooFewThere,
  checkoutRefusals.unsavedPlace,
]
const isOfPlace = ({ code }: Refusal) => placeCodes.includes(String(code))

/**
 * What has become of a choice. One that was held up may be taken by the checkout that there is next; of a lost one nobody
 * knows whether the server holds it.
 */
export type Outcome = 'taken' | 'refused' | 'held up' | 'lost'

type Call<Choice> = (data: CheckoutParams & Choice) => Promise<ServerReply<CheckoutAnswer | undefined>>
/** What takes along the choices that are held is asked for them in its turn: another may still be on its way. */
type Given<Choice> = Choice | (() => Choice | Promise<Choice>)
type Place = Pick<CheckoutParams, 'receiverId' | 'userAddressId' | 'latitude' | 'longitude'>

/** Neither what is seen nor the sum: what it is answered needn't be the checkout, or may be one store's part of it. */
const changesNothing = (call: unknown) => call === remarkUpdate || call === invoice

/** What a call has changed its answer has to tell: what is left out lasts as it was. */
const changed = new Map<unknown, keyof CheckoutAnswer>([
  [addressUpdate, 'receiveAddress'],
  [deliveryUpdate, 'deliveryMode'],
  [payTypeUpdate, 'payType'],
])
function tellsAll(call: unknown, answer?: CheckoutAnswer): answer is CheckoutAnswer {
  const field = changed.get(call)
  return !!(answer?.mpList || answer?.children) && (!field || !!answer[field])
}

/** The server keeps the checkout: each change is sent, and what it answers is shown. */
export function useSession(purchase: OrderConfirmParams | undefined) {
  const pageId = usePage()!.id
  const router = useRouter()
  const { selfStationId, cartLines: _, ...choice } = purchase ?? {}
  const kind = Number(choice.businessType ?? businessTypes.alone)
  const isAtStation = !!choice.communityGroupHermesId && Number(choice.hermesSubType) === HermesType.communityPickup

  const info = shallowRef<CheckoutInfo>()
  const hasFailed = ref(false)
  /** What the server refused last. */
  const refusal = shallowRef<Refusal>()

  askOwnNumber()
  const { sessionId, agreed } = keptCheckout(purchase)
  const params = reactive<CheckoutParams>({
    ...choice,
    businessType: kind,
    activityPlatform: Number(choice.activityPlatform ?? guidActivityPlatform),
    // What a cart holds is known later.
    agentShareCode:
      choice.mpList && sharerOf(choice.mpList.map(({ storeMpId, mpId }) => storeMpId ?? mpId)).agentShareCode,
    userAddressId: isAtStation ? selfStationId : choice.userAddressId,
    ...agreed,
    sessionId,
  })

  const changesUnderway = ref(0)
  let last: Promise<unknown> = Promise.resolve()
  /** One after another, so that an older answer never undoes a newer choice. */
  function inTurn<Result>(act: () => Promise<Result>): Promise<Result> {
    changesUnderway.value++
    const turn = last.then(forSender(act)).finally(() => changesUnderway.value--)
    last = turn.catch(() => {})
    return turn
  }
  /** Tells whether all that was under way has been taken. */
  async function changesTaken() {
    const isSaving = changesUnderway.value > 0
    const outcome = (await last) as Outcome | undefined
    return !isSaving || !outcome || outcome === 'taken'
  }

  const placeNow = () => {
    const { receiverId, userAddressId, latitude, longitude } = params
    return { receiverId, userAddressId, latitude, longitude, location: getMapInfo() }
  }
  /** Where the goods went, and the shopper shopped, before what no checkout has taken yet. */
  let taken = placeNow()
  function stay() {
    const { location, ...place } = taken
    const { id } = getMapInfo()
    // Unless they have gone on to another place meanwhile.
    if (sameId(id, params.userAddressId) && !sameId(id, location.id)) setMapInfo(location)
    Object.assign(params, place)
  }

  /**
   * Only a refused place is given up: whatever else stands against a choice of it, the next load settles. As long as there is
   * no checkout, an unknown refusal closes the page instead.
   */
  function heed(error: unknown) {
    if (!isRefusal(error)) return tellFailure(error)
    const isHeldUp = hasLoginEnded(error)
    if (info.value && isHeldUp) loadOnReturn()
    if (info.value && String(error.code) === checkoutRefusals.noAddress)
      info.value = { ...info.value, receiveAddress: null }
    if (isOfPlace(error) || !(info.value || isOfCheckout(error))) stay()
    refusal.value = isHeldUp ? undefined : error
  }

  /** What is asked from now on goes by an answer, also before it is shown. */
  function read(answer: CheckoutAnswer, former?: CheckoutInfo, isToDelivery = false) {
    const next = wholeCheckout(answer, former, isToDelivery)
    const { agentShareCode } = sharerOf(next.mpList.map(({ storeMpId }) => storeMpId))
    const { sessionId = params.sessionId, orderId = params.orderId } = next
    Object.assign(params, { sessionId, orderId, agentShareCode })
    // Where none was sent. What is answered needn't have an id.
    if (!isAtStation) params.userAddressId ??= next.receiveAddress?.id
    return next
  }

  async function goodsOfCard() {
    if (kind !== businessTypes.pickingCard || !params.cardCode) return
    const { cardCode } = params
    const { data } = await getCardStoreMpId({ cardCode, areaCode: getMapInfo().regionCode })
    return { cardCode: undefined, mpList: [{ num: 1, ...data, cardCode }] }
  }

  /** A lost answer may have changed the checkout: what is shown is no longer sure. */
  const isUnsure = ref(false)
  async function ask(former = info.value): Promise<void> {
    const goods = await goodsOfCard().catch(async (refusal) => {
      // A used card names no goods any more. It may be this checkout's order that has used it, and whose answer got lost.
      const found = params.sessionId && (await initOrder(params).catch((error) => error))
      throw found && (isUnclear(found) || found.data?.orderCode) ? found : refusal
    })
    const answer = initOrder({ ...params, ...goods }).then(orFail)
    const { data } = await (mayBeOrdered(params.sessionId) ? waitFor(answer) : answer)
    const next = read(data, former)
    isUnsure.value = await goesElsewhere(next)
    if (isUnsure.value) return ask(next)
    info.value = next
    taken = placeNow()
  }

  /** What stores ask for bringing the goods may go by the distance. */
  async function findPoint() {
    const place = minCache.get('location')
    if (!place || !(isAtStation || sameId(place.id, params.userAddressId))) return
    const { latitude, longitude } = await withPointInTime(place)
    Object.assign(params, { latitude, longitude })
  }
  /** An address that the server has picked may be far from where the shopper is: only then is it asked for once more. */
  async function goesElsewhere({ receiveAddress }: CheckoutInfo) {
    const { id } = minCache.get('location') ?? {}
    if (isAtStation || !receiveAddress || (id && sameId(id, params.userAddressId))) return false
    const { latitude, longitude } = await withPointInTime(receiveAddress)
    const isFar = (one = 0, other = 0) => Math.abs(one - other) > 0.005 // some 500 m
    if (!isFar(latitude, params.latitude) && !isFar(longitude, params.longitude)) return false
    Object.assign(params, { latitude, longitude })
    return true
  }

  /** Asks the shopper, and tells whether they go to see it. */
  async function leavesFor({ orderCode }: EarlierOrder) {
    const content = orderCode ? '您上次的订单已提交，是否先去查看？' : '您上次的订单可能已提交'
    if (!(await confirm({ content, confirmText: '查看订单', cancelText: '继续结算', pageId }))) return false
    await router.replace(orderCode ? { name: 'MyOrderDetail', params: { orderCode } } : { name: 'MyOrderList' })
    return true
  }

  /** At first, or anew. */
  const open = () =>
    inTurn(async () => {
      hasFailed.value = false
      if (!purchase) return void (refusal.value = { message: '参数错误' })
      try {
        const earlier = await findEarlierOrder(purchase, params.sessionId)
        if (earlier && (await leavesFor(earlier))) return
        await Promise.all([takePromisedCoupons(), findPoint()])
        const { sessionId } = params
        await ask().catch(async (error) => {
          if (!isUnclear(error) || !giveUp(params.sessionId)) throw error
          if (await leavesFor({})) return
          params.sessionId = undefined
          await ask()
        })
        // The server has begun a new one, and doesn't tell what has become of the other.
        if (params.sessionId === sessionId) return
        const other = takeUntold(purchase, params.sessionId) ?? (giveUp(sessionId) ? {} : undefined)
        if (other) await leavesFor(other)
      } catch (error) {
        hasFailed.value = !info.value
        heed(error)
      }
    })

  onOnline(() => void (hasFailed.value && !refusal.value && load()))

  /** For the place where the shopper shops; a station and a bargain keep their own. */
  function loadForPlace() {
    if (!isAtStation && kind !== businessTypes.bargain) params.userAddressId = minCache.get('location')?.id
    return load()
  }

  /** Sends what was chosen, for the whole checkout or one store's part. */
  const put = <Choice extends object>(call: Call<Choice>, choice: Given<Choice>, store?: CheckoutStore) =>
    inTurn(async (): Promise<Outcome> => {
      // The session ends sooner than the page: the store's part may be another order by now, or gone with its goods.
      const part = store && storesOf(info.value).find(({ key }) => key === store.key)
      if (store && info.value && !part) return 'refused'
      const own = { orderId: part?.orderId ?? params.orderId }
      const given = typeof choice === 'function' ? await choice() : choice
      try {
        const { data } = await call({ ...params, mpList: undefined, ...own, ...given })
        if (changesNothing(call)) return 'taken'
        if (tellsAll(call, data)) info.value = read(data, info.value, call === deliveryUpdate)
        else {
          isUnsure.value = true
          await ask().catch(heed)
        }
        return 'taken'
      } catch (error) {
        heed(error)
        if (isRefusal(error) && !isOfCheckout(error)) return 'refused'
        isUnsure.value = true
        return isRefusal(error) ? 'held up' : 'lost'
      }
    })

  let choices: (() => Promise<unknown>)[] = []
  /** For what has to be chosen anew when the server has forgotten it. */
  const chooseAnew = (choose: () => Promise<unknown>) => void choices.push(choose)
  /** `put` for such choices. Tells whether the server has taken it. */
  async function change<Choice extends object>(call: Call<Choice>, choice: Given<Choice>, store?: CheckoutStore) {
    const isTaken = (await put(call, choice, store)) === 'taken'
    if (isTaken) chooseAnew(() => change(call, choice, store))
    return isTaken
  }

  /** `put` for what goes with all that is asked from then on, and so with the next session, too. */
  async function move<Choice extends object>(call: Call<Choice>, choice: Choice, place: Place, address?: PositionInfo) {
    const outcome = await put(call, async () => {
      Object.assign(params, place)
      if (address) void useLocationStore().shopAt(address)
      await findPoint()
      return choice
    })
    if (outcome === 'refused') stay()
    else if (outcome === 'taken') taken = placeNow()
  }

  /**
   * For an address that was deleted: an answer that is still on its way may name it, too. One that is shown without an id may
   * be the deleted one.
   */
  const forgetAddress = (id: Id) =>
    inTurn(async () => {
      const field = isAtStation ? 'receiverId' : 'userAddressId'
      if (sameId(params[field] ?? info.value?.receiveAddress?.id ?? id, id)) {
        params[field] = undefined
        if (info.value) info.value = { ...info.value, receiveAddress: undefined }
      }
      taken = placeNow()
    })

  /** The server forgets a checkout that is left for long: all that was chosen is sent once more. */
  async function load() {
    const { sessionId } = params
    await open()
    if (params.sessionId === sessionId) return
    const made = choices
    choices = []
    await Promise.all(made.map((choose) => choose()))
  }

  let hasLeft = false
  /** For a way on which the member may gain something to pay with: it stands in the checkout's next record. */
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
    heed,
    isChanging: computed(() => changesUnderway.value > 0),
    isUnsure,
    changesTaken,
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
