import { reactive } from 'vue'
import { remarkUpdate, type CheckoutStore } from '@/api/checkout'
import type { Session } from './use-session'

/** The note to each store. What is typed stays until the server holds it. */
export function useNotes({ put }: Session) {
  const notes = reactive(new Map<string, string>())
  const noteOf = ({ storeId, note }: CheckoutStore) => notes.get(String(storeId)) ?? note ?? ''
  const writeNote = ({ storeId }: CheckoutStore, note: string) => void notes.set(String(storeId), note)
  async function saveNote(store: CheckoutStore) {
    const note = noteOf(store)
    if (note === (store.note ?? '')) return true
    const isTaken = (await put(remarkUpdate, { note }, store)) === 'taken'
    if (isTaken) store.note = note
    return isTaken
  }

  return { noteOf, writeNote, saveNote }
}
