import { computed, reactive, watch } from 'vue'
import type { UserAddress } from '@/api/address'
import { invoice, type CheckoutStore } from '@/api/checkout'
import { invoiceModes } from '@/api/codes/invoice'
import type { InvoiceRequest } from '@/api/invoice'
import { useEventBus } from '@/hooks'
import { updateReceiverIfEdited, emptyInvoiceRequest, receiverFromAddress } from '@/shop/invoice/titles'
import { noteAndInvoiceKeyOf } from './checkout-from-response'
import type { CheckoutSession } from './use-checkout-session'

export type Invoices = Record<string, InvoiceRequest>

/** Keeps the invoice request for each store, since the server doesn't return it. */
export function useInvoices({ info, params, sendChange, repeatInNewSession }: CheckoutSession, saved?: Invoices) {
  const invoices = reactive<Invoices>({ ...saved })
  const invoiceOf = (store: CheckoutStore): InvoiceRequest | undefined => invoices[noteAndInvoiceKeyOf(store)]

  /**
   * Default receiver of a paper invoice: the receiver of the goods, with the delivery address. `undefined` if the goods
   * are picked up, since there is no delivery address then.
   */
  const receiver = computed(() => {
    const { receiveAddress } = info.value ?? {}
    return receiveAddress?.detailAddress ? receiverFromAddress(receiveAddress) : undefined
  })
  /**
   * Whether a store's paper invoice has no address. An address that the member has chosen and then deleted isn't
   * replaced by the delivery address.
   */
  function lacksInvoiceAddress(store: CheckoutStore) {
    const { invoiceMode, goodReceiverId, goodReceiverAddress } = invoiceOf(store) ?? {}
    const isPaper = !!store.invoiceConfigVO?.isInvoice && invoiceMode === invoiceModes.paper
    return isPaper && !(goodReceiverId ? goodReceiverAddress : receiver.value)
  }

  /**
   * Keys of the stores for which the server may not hold the invoice that is shown. For example, the server forgets a
   * checkout after a long pause.
   */
  const unconfirmedKeys = new Set<string>()
  const markAllUnconfirmed = () => Object.keys(invoices).forEach((key) => unconfirmedKeys.add(key))
  watch([() => params.sessionId, () => JSON.stringify(receiver.value)], markAllUnconfirmed, {
    immediate: true,
    flush: 'sync',
  })
  function updateAllReceivers(address: Partial<UserAddress>) {
    for (const request of Object.values(invoices)) updateReceiverIfEdited(request, address)
    markAllUnconfirmed()
  }
  useEventBus('addressChanged', updateAllReceivers)
  useEventBus('deleted', ({ kind, id }) => kind === 'address' && updateAllReceivers({ id }))

  async function sendInvoiceChoice(store: CheckoutStore, isWanted: boolean, request = emptyInvoiceRequest()) {
    const key = noteAndInvoiceKeyOf(store)
    const createChoice = () => ({
      ...request,
      ...(!request.goodReceiverId && receiver.value),
      orderCode: params.orderCode ?? '',
      checked: Number(isWanted),
      takerEmail: request.email,
      taxpayerIdentificationCode: request.invoiceIdentificationCode,
    })
    const wasUnconfirmed = unconfirmedKeys.has(key)
    unconfirmedKeys.add(key)
    const outcome = await sendChange(invoice, createChoice, store)
    // After a refusal, the server still holds the previous invoice.
    if (outcome === 'taken' || (outcome !== 'lost' && !wasUnconfirmed)) unconfirmedKeys.delete(key)
    if (outcome !== 'taken') return outcome
    if (isWanted) invoices[key] = request
    else delete invoices[key]
    repeatInNewSession(() => syncInvoice(store))
    return outcome
  }
  /** Requests or cancels an invoice. Returns whether the server has accepted the request or cancellation. */
  const requestInvoice = async (...choice: Parameters<typeof sendInvoiceChoice>) =>
    (await sendInvoiceChoice(...choice)) === 'taken'

  /**
   * Makes sure that the server holds the invoice that is shown. Returns whether it does. An invoice that the server
   * refuses is removed. An invoice that lacks its address isn't sent, and the result is true, since the buyer is asked
   * for the address later.
   */
  async function syncInvoice(store: CheckoutStore): Promise<boolean> {
    const key = noteAndInvoiceKeyOf(store)
    if (!store.invoiceConfigVO?.isInvoice || !unconfirmedKeys.has(key) || lacksInvoiceAddress(store)) return true
    const request = invoiceOf(store)
    const outcome = await sendInvoiceChoice(store, !!request, request)
    if (outcome !== 'refused') return outcome === 'taken'
    // The server has refused the message that the buyer wants no invoice. This must not block the order.
    if (!request) return unconfirmedKeys.delete(key)
    delete invoices[key]
    return syncInvoice(store)
  }

  return { invoices, invoiceOf, invoiceReceiver: receiver, lacksInvoiceAddress, requestInvoice, syncInvoice }
}
