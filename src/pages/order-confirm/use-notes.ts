import { reactive } from 'vue'
import { remarkUpdate, type CheckoutStore } from '@/api/checkout'
import { noteAndInvoiceKeyOf } from './checkout-from-response'
import type { CheckoutSession } from './use-checkout-session'

/**
 * Keeps the buyer's note to each store. `saveNote` sends a note that the server doesn't hold, also if the server has
 * started a new checkout in the meantime.
 */
export function useNotes({ sendChange }: CheckoutSession) {
  const notes = reactive(new Map<string, string>())
  const noteOf = (store: CheckoutStore) => notes.get(noteAndInvoiceKeyOf(store)) ?? store.note ?? ''
  const writeNote = (store: CheckoutStore, note: string) => void notes.set(noteAndInvoiceKeyOf(store), note)
  async function saveNote(store: CheckoutStore) {
    const note = noteOf(store)
    if (note === (store.note ?? '')) return true
    const isAccepted = (await sendChange(remarkUpdate, { note }, store)) === 'taken'
    if (isAccepted) store.note = note
    return isAccepted
  }

  return { noteOf, writeNote, saveNote }
}
