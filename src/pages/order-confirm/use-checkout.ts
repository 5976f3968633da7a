// How the parts of the checkout fit together:
// - `useCheckoutSession` opens a session on the server, in which the server holds the checkout. It sends each choice,
//   such as an address or a coupon, and shows the checkout from the response.
// - `useRefusals` handles the server's refusals, each by a dialog or a next step. Many of them end in another `load`.
// - `useSubmission` places the order. Before that, `ensureReadyToOrder` makes sure that the server holds what the
//   shopper sees. After that, it replaces the checkout by the payment page or, if nothing is to be paid now, by the page
//   with the result.
//
// Each session becomes only one order. So `postWithRetry` can repeat a request whose response was lost, and `sendOnce`
// isn't needed. But a shopper who buys the same goods again gets a new session, and might order twice. Three cache
// entries prevent this, also after a restart: `keptCheckout`, `sentCheckout` and `untoldOrder`, see
// `earlier-orders.ts`.
import { computed, inject, provide, reactive, watch, type InjectionKey } from 'vue'
import type { OrderConfirmParams, submitorder } from '@/api/checkout'
import { forgetCartCounts } from '@/api/cart-count'
import { businessTypes } from '@/api/codes/cart'
import type { Id } from '@/api/types'
import { useHasLeft } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRoute, type Query } from '@/kit/pages'
import { purchaseForCheckout, keepPurchasesOfTabsApart } from '@/shop/payment/open-checkout'
import { useAppStore } from '@/store/modules/app'
import { useCartStore } from '@/store/modules/cart'
import { events } from '@/utils/events'
import { logUnlessRefused } from '@/utils/failures'
import {
  forgetFinishedCheckout,
  saveCheckout,
  savedCheckoutFor,
  saveSubmittedCheckout,
  saveUnshownOrder,
} from './earlier-orders'
import { deliveryKeyOf, ownAccountTotalOf, checkoutStoresOf } from './checkout-from-response'
import { useAddressChoice } from './use-address-choice'
import { useAgreementsAndPickup } from './use-agreements'
import { useInvoices } from './use-invoices'
import { useNotes } from './use-notes'
import { useCheckoutSession } from './use-checkout-session'

/**
 * Returns the purchase that the page was opened for. It comes from the params in the page's URL or, if there are none,
 * from the cache.
 */
function purchaseFromQuery({ mpList, ...query }: Query): OrderConfirmParams | undefined {
  if (!mpList && !Object.keys(query).length) return purchaseForCheckout()
  return { ...query, ...(mpList && { mpList: [mpList].flat() }) }
}

function createCheckout() {
  keepPurchasesOfTabsApart()
  const purchase = purchaseFromQuery(useRoute().value)
  const hasLeft = useHasLeft()
  const session = useCheckoutSession(purchase)
  const { info, kind, params, mayBeOutOfSync, areAllChangesAccepted, load } = session
  const stores = computed(() => checkoutStoresOf(info.value))
  const notes = useNotes(session)
  const invoices = useInvoices(session, savedCheckoutFor(purchase).invoices)

  const saveForReload = () => saveCheckout(purchase, params, invoices.invoices)
  // Saves the checkout's session, address and invoices after each change, so that the checkout continues after a
  // reload. The server itself holds the other choices, such as coupons.
  watch([() => params.sessionId, () => params.receiverId, () => params.userAddressId, invoices.invoices], saveForReload)
  const saveOrderUntilShown = (orderCode?: string) => saveUnshownOrder(purchase, params.sessionId, orderCode)
  const forgetThisCheckout = () => forgetFinishedCheckout(params.sessionId)

  function placeOrder(sendOrder: (sessionId: string) => ReturnType<typeof submitorder>) {
    const response = sendOrder(params.sessionId!)
    saveForReload()
    saveSubmittedCheckout(params, response)
    // After a refusal, the checkout may have changed on the server. The next tap on the button first reloads the
    // checkout, and then places the order.
    response.catch((error) => (mayBeOutOfSync.value ||= !(error instanceof Error)))
    return response
  }

  /**
   * Updates the cart and the number on its icon, since goods have left the cart, such as those that were just ordered.
   */
  function updateCart() {
    if (purchase?.mpList) return
    forgetCartCounts()
    events.emit('cartReduced')
    const cart = useCartStore()
    const counted = kind === businessTypes.communityGroup ? cart.getCount2() : cart.getCount()
    counted.catch((error) => logUnlessRefused('cart count', error))
  }

  const ownAccountTotal = computed(() => ownAccountTotalOf(info.value ?? {}))

  /**
   * Returns the buyer's choices as a text, for comparing them before and after a reload. The address is compared by its
   * content, since some responses have no id for it.
   */
  const choicesText = () => {
    const { userName, mobile, detailAddress } = info.value?.receiveAddress ?? {}
    return JSON.stringify([
      info.value?.payType?.payType,
      [userName, mobile, detailAddress],
      stores.value.map(({ deliveryMode: mode, mpList }) => [
        mode && [deliveryKeyOf(mode), mode.name, mode.estimateDate, mode.estimateStartTime, mode.pickupAddressId],
        mpList.map(({ serviceDate }) => serviceDate),
      ]),
    ])
  }

  /**
   * Makes sure that the server holds the checkout that the shopper sees. Returns whether the order can be placed.
   * If the sum or a choice has just changed, the order can't be placed yet, since the shopper has to see the change
   * first.
   */
  async function ensureReadyToOrder(mustReload = false) {
    const sumText = () => [info.value?.finalAmount, info.value?.needTotalPoint].join()
    const shownSum = sumText()
    // Choices that the shopper sees, for comparing them with those after the reload below. They are read at once if the
    // checkout may already be reloading, such as after an address was edited or deleted. Otherwise, they are read after
    // the shopper's own changes have ended.
    const shownChoices = mayBeOutOfSync.value && choicesText()
    if (!(await areAllChangesAccepted())) return false
    const earlierChoices = shownChoices || choicesText()
    const invoiceCount = Object.keys(invoices.invoices).length
    mayBeOutOfSync.value ||= mustReload
    if (mayBeOutOfSync.value) await load()
    if (mayBeOutOfSync.value) return false
    // Notes and invoices are sent after the reload, since the server may have started a new checkout, which has
    // neither.
    for (const { key } of stores.value) {
      const store = stores.value.find((one) => one.key === key)
      if (store && !((await notes.saveNote(store)) && (await invoices.syncInvoice(store)))) return false
    }
    if (hasLeft()) return false
    // An invoice was refused, and the shopper has read the reason. They should see that the order has no invoice before
    // they place it.
    if (Object.keys(invoices.invoices).length < invoiceCount) return false
    if (sumText() !== shownSum) showToast({ title: '订单金额有变化，请确认后提交' })
    else if (choicesText() !== earlierChoices) showToast({ title: '订单信息有变化，请确认后提交' })
    return sumText() === shownSum && choicesText() === earlierChoices
  }

  const trackEvent = (ev: string, oid?: Id) => {
    const { totalAmount: otp = 0, freight: sp = 0 } = info.value ?? {}
    void useAppStore().userBehaviorTrack({ ev, oid, otp, sp })
  }

  return reactive({
    purchase,
    ...session,
    stores,
    ...notes,
    ...invoices,
    ...useAgreementsAndPickup(session),
    ...useAddressChoice(session),
    ownAccountTotal,
    ensureReadyToOrder,
    saveForReload,
    placeOrder,
    saveOrderUntilShown,
    forgetThisCheckout,
    updateCart,
    trackEvent,
  })
}

export type Checkout = ReturnType<typeof createCheckout>
const key: InjectionKey<Checkout> = Symbol('checkout')

/** Creates the checkout that the page's components show and change. It is empty until `loadForPlace` has loaded it. */
export function provideCheckout(): Checkout {
  const checkout = createCheckout()
  provide(key, checkout)
  return checkout
}

export const useCheckout = (): Checkout => inject(key)!
