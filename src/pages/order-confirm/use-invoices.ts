import { computed, reactive, watch } from 'vue'
import type { UserAddress } from '@/api/address'
import { invoice, type CheckoutStore } from '@/api/checkout'
import type { InvoiceRequest } from '@/api/invoice'
import { useEventBus } from '@/hooks'
import { correctReceiver, emptyRequest, receiverAt } from '@/shop/invoice/titles'
import { choiceKey } from './stores-of'
import type { Session } from './use-session'

export type Invoices = Record<string, InvoiceRequest>

/** The invoice that each store is asked for. The server's record doesn't tell. */
export function useInvoices({ info, params, put, chooseAnew }: Session, kept?: Invoices) {
  const invoices = reactive<Invoices>({ ...kept })
  const invoiceOf = (store: CheckoutStore): InvoiceRequest | undefined => invoices[choiceKey(store)]

  /** Who gets the goods also gets a paper invoice, unless it names another. */
  const receiver = computed(() => {
    const { receiveAddress } = info.value ?? {}
    return receiveAddress ? receiverAt(receiveAddress) : undefined
  })

  /** The stores of which nobody knows whether the server holds what is shown. It forgets a checkout that is left for long. */
  const unsure = new Set<string>()
  const doubt = () => Object.keys(invoices).forEach((key) => unsure.add(key))
  watch([() => params.sessionId, () => JSON.stringify(receiver.value)], doubt, { immediate: true, flush: 'sync' })
  function correct(address: Partial<UserAddress>) {
    for (const asked of Object.values(invoices)) correctReceiver(asked, address)
    doubt()
  }
  useEventBus('addressChanged', correct)
  useEventBus('deleted', ({ kind, id }) => kind === 'address' && correct({ id }))

  async function send(store: CheckoutStore, isWanted: boolean, asked = emptyRequest()) {
    const key = choiceKey(store)
    const choice = () => ({
      ...asked,
      ...(!asked.goodReceiverAddress && receiver.value),
      orderCode: params.orderCode ?? '',
      checked: Number(isWanted),
      takerEmail: asked.email,
      taxpayerIdentificationCode: asked.invoiceIdentificationCode,
    })
    const wasUnsure = unsure.has(key)
    unsure.add(key)
    const outcome = await put(invoice, choice, store)
    // What is refused leaves the invoice as it was.
    if (outcome === 'taken' || (outcome !== 'lost' && !wasUnsure)) unsure.delete(key)
    if (outcome !== 'taken') return outcome
    if (isWanted) invoices[key] = asked
    else delete invoices[key]
    chooseAnew(() => settleInvoice(store))
    return outcome
  }
  /** Tells whether the server has taken it. */
  const askInvoice = async (...choice: Parameters<typeof send>) => (await send(...choice)) === 'taken'

  /** Tells whether the order gets the invoice that is shown. One that is refused by now is shown no more. */
  async function settleInvoice(store: CheckoutStore): Promise<boolean> {
    const key = choiceKey(store)
    if (!store.invoiceConfigVO?.isInvoice || !unsure.has(key)) return true
    const asked = invoiceOf(store)
    const outcome = await send(store, !!asked, asked)
    if (outcome !== 'refused') return outcome === 'taken'
    // Who takes no word on invoices at all must not hold up the order.
    if (!asked) return unsure.delete(key)
    delete invoices[key]
    return settleInvoice(store)
  }

  return { invoices, invoiceOf, invoiceReceiver: receiver, askInvoice, settleInvoice }
}
