import { reactive } from 'vue'
import { invoice, type CheckoutStore } from '@/api/checkout'
import type { InvoiceRequest } from '@/api/invoice'
import { emptyRequest } from '@/shop/invoice/titles'
import type { Session } from './use-session'

export type Invoices = Record<string, InvoiceRequest>

/** The invoice that each store is asked for. The server's record doesn't tell. */
export function useInvoices({ params, refusal, change }: Session, kept?: Invoices) {
  const invoices = reactive<Invoices>({ ...kept })
  const invoiceOf = ({ storeId }: CheckoutStore): InvoiceRequest | undefined => invoices[String(storeId)]

  /** Where nobody knows whether the last choice has arrived. */
  const unsure = new Set<string>()
  /** Tells whether the server has taken it. */
  async function askInvoice(store: CheckoutStore, isWanted: boolean, asked = emptyRequest()) {
    const id = String(store.storeId)
    const choice = {
      ...asked,
      orderCode: params.orderCode ?? '',
      checked: Number(isWanted),
      takerEmail: asked.email,
      taxpayerIdentificationCode: asked.invoiceIdentificationCode,
    }
    const [wasUnsure, earlier] = [unsure.has(id), refusal.value]
    unsure.add(id)
    const isTaken = await change(invoice, choice, store)
    // What is refused leaves the invoice as it was.
    if (isTaken || (!wasUnsure && refusal.value !== earlier)) unsure.delete(id)
    if (!isTaken) return false
    if (isWanted) invoices[id] = asked
    else delete invoices[id]
    return true
  }
  const settleInvoice = async (store: CheckoutStore) =>
    !unsure.has(String(store.storeId)) || askInvoice(store, !!invoiceOf(store), invoiceOf(store))

  return { invoices, invoiceOf, askInvoice, settleInvoice }
}
