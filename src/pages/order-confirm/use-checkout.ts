import { computed, inject, provide, reactive, watch, type InjectionKey } from 'vue'
import type { OrderConfirmParams, submitorder } from '@/api/checkout'
import { businessTypes } from '@/api/codes/cart'
import type { Id } from '@/api/types'
import { useHasLeft } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRoute, type Query } from '@/kit/pages'
import { handedOver, keepForTab } from '@/shop/payment/open-checkout'
import { useAppStore } from '@/store/modules/app'
import { useCartStore } from '@/store/modules/cart'
import { noteFailure } from '@/utils/failures'
import { closeCheckout, keepCheckout, keptCheckout, noteSubmission, noteUntold } from './earlier-orders'
import { deliveryKey, ownMoneyOf, storesOf } from './stores-of'
import { useAddressChoice } from './use-address-choice'
import { useAgreements } from './use-agreements'
import { useInvoices } from './use-invoices'
import { useNotes } from './use-notes'
import { useSession } from './use-session'

/** An address holds only texts; the cache holds the record as it was handed over. */
function purchaseIn({ mpList, ...query }: Query): OrderConfirmParams | undefined {
  if (!mpList && !Object.keys(query).length) return handedOver()
  return { ...query, ...(mpList && { mpList: [mpList].flat() }) }
}

function createCheckout() {
  keepForTab()
  const purchase = purchaseIn(useRoute().value)
  const hasLeft = useHasLeft()
  const session = useSession(purchase)
  const { info, kind, params, isUnsure, changesTaken, load } = session
  const stores = computed(() => storesOf(info.value))
  const notes = useNotes(session)
  const invoices = useInvoices(session, keptCheckout(purchase).invoices)

  const keep = () => keepCheckout(purchase, params, invoices.invoices)
  // A reload goes on with all that was chosen.
  watch([() => params.sessionId, () => params.receiverId, () => params.userAddressId, invoices.invoices], keep)
  const noteOrder = (orderCode?: string) => noteUntold(purchase, params.sessionId, orderCode)
  const close = () => closeCheckout(params.sessionId)

  function placeOrder(send: (sessionId: string) => ReturnType<typeof submitorder>) {
    const answer = send(params.sessionId!)
    keep()
    noteSubmission(params, answer)
    // Who is refused may see what has changed elsewhere: the next tap looks first.
    answer.catch((error) => (isUnsure.value ||= !(error instanceof Error)))
    return answer
  }

  /** For the badge, when lines have left the cart. */
  function countCart() {
    if (purchase?.mpList) return
    const cart = useCartStore()
    const counted = kind === businessTypes.communityGroup ? cart.getCount2() : cart.getCount()
    counted.catch((error) => noteFailure('cart count', error))
  }

  const ownMoney = computed(() => ownMoneyOf(info.value ?? {}))

  /** What is chosen beside the sum. Not every answer tells the address's id. */
  const choices = () => {
    const { userName, mobile, detailAddress } = info.value?.receiveAddress ?? {}
    return JSON.stringify([
      info.value?.payType?.payType,
      [userName, mobile, detailAddress],
      stores.value.map(({ deliveryMode: mode, mpList }) => [
        mode && [deliveryKey(mode), mode.name, mode.estimateDate, mode.estimateStartTime, mode.pickupAddressId],
        mpList.map(({ serviceDate }) => serviceDate),
      ]),
    ])
  }

  /**
   * Whether what the shopper sees is all that the server holds, so that it can be ordered. A sum that has changed under
   * the finger is seen first.
   */
  async function isSettled(isOld = false) {
    const sum = () => [info.value?.finalAmount, info.value?.needTotalPoint].join()
    const shown = sum()
    if (!(await changesTaken())) return false
    const chosen = choices()
    const asked = Object.keys(invoices.invoices).length
    isUnsure.value ||= isOld
    if (isUnsure.value) await load()
    if (isUnsure.value) return false
    // Once it is known which checkout the server holds: a new one has neither notes nor invoices.
    for (const { key } of stores.value) {
      const store = stores.value.find((one) => one.key === key)
      if (store && !((await notes.saveNote(store)) && (await invoices.settleInvoice(store)))) return false
    }
    if (hasLeft()) return false
    // The shopper has read why one was refused, and sees first that the order goes without it.
    if (Object.keys(invoices.invoices).length < asked) return false
    if (sum() !== shown) showToast({ title: '订单金额有变化，请确认后提交' })
    else if (choices() !== chosen) showToast({ title: '订单信息有变化，请确认后提交' })
    return sum() === shown && choices() === chosen
  }

  const track = (ev: string, oid?: Id) => {
    const { totalAmount: otp = 0, freight: sp = 0 } = info.value ?? {}
    void useAppStore().userBehaviorTrack({ ev, oid, otp, sp })
  }

  return reactive({
    purchase,
    ...session,
    stores,
    ...notes,
    ...invoices,
    ...useAgreements(session),
    ...useAddressChoice(session),
    ownMoney,
    isSettled,
    keep,
    placeOrder,
    noteOrder,
    close,
    countCart,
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
