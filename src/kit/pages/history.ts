// Keeps the browser's history in line with the stack of open pages, so that the browser's back button works. Entry 0
// belongs to the lowest page, and the last entry to the page on top. If the history and the stack differ, the history
// is corrected, not the stack. If the shopper moves through the browser's history, the router changes the stack or
// refuses, and the entries are corrected.
import { withoutTextBehindLink } from './url'
import type { Page } from './page'

/** Entry of the browser's history, as far as the app knows it. */
interface Entry {
  /**
   * Id of the page that the entry belongs to. After a reload, this is the page's address until the page is restored.
   */
  id?: string
  /** The browser's own key of the entry, if the browser has such keys. */
  key?: string
}
interface EntryState {
  /** Position of the entry. The lowest page's entry has position 0. */
  pos: number
  id: string
  /**
   * Addresses of the pages beneath the entry's own page, the lowest first. After a reload, the router restores these
   * pages.
   */
  beneath?: string[]
}
interface Listener {
  /** Called when the shopper has gone back by this number of entries. */
  onBack(steps: number): void
  /**
   * Called when the browser shows an address that isn't on the stack, since the shopper has typed it or has pressed the
   * forward button.
   */
  onUrl(url: string): void
}

/** The browser's own interface for its history. It is missing in web views before Chrome 102 and iOS 26.2. */
interface Navigation {
  currentEntry: { key: string; index: number } | null
  entries(): { key: string }[]
  traverseTo(key: string): { committed: Promise<unknown>; finished: Promise<unknown> }
}
const navigation = () => (window as unknown as { navigation?: Navigation }).navigation

export const currentUrl = () => withoutTextBehindLink(location.hash.slice(1)) || '/'
export const urlsBeneath = () => (history.state as EntryState | null)?.beneath ?? []

export function syncHistoryWithStack(stack: () => readonly Page[], listener: Listener) {
  // Position of the entry that the browser shows. If a page was opened just before a reload, the entry's state may
  // already be that of the new page, while the browser is still on the entry before. So the position is never higher
  // than the browser's own index.
  let pos = Math.min((history.state as EntryState | null)?.pos ?? 0, navigation()?.currentEntry?.index ?? Infinity)
  // Addresses that the browser's entries had before a reload of the app. Entries whose page is restored aren't written
  // again, or else another reload at that moment would lose the top page.
  const urlsBeforeReload = history.state ? [...urlsBeneath().slice(0, pos), currentUrl()] : []
  const entries: Entry[] = Array.from({ length: pos + 1 }, (_, index) => ({
    id: urlsBeforeReload[index],
    key: entryKeyAt(index - pos),
  }))
  /** Number by which `pos` in the entries' states is too high, since the browser has dropped lower entries. */
  let excess = 0
  /** Move to another entry that the app has requested, but the browser hasn't made yet. */
  let move: { target: number; timer: ReturnType<typeof setTimeout> } | undefined

  /** Returns the browser's key of the entry that is `offset` steps after the current one. */
  function entryKeyAt(offset: number) {
    const browser = navigation()
    const index = browser?.currentEntry?.index
    return index === undefined ? undefined : browser!.entries()[index + offset]?.key
  }

  /**
   * Returns the position of the entry that the browser shows. Returns `undefined` if the entry has no state, such as
   * for an address that the shopper has just typed.
   */
  function shownPos() {
    const state = history.state as EntryState | null
    return state ? state.pos - excess : undefined
  }

  /**
   * Corrects the entries one by one, beginning with the lowest that differs from the stack, until the browser shows the
   * page on top. A move to another entry takes time, and calls this function again at its end.
   */
  function syncEntries() {
    if (move) return
    const pages = stack()
    if (!pages.length) return
    const wrong = pages.findIndex(({ id, route }, index) => {
      const entry = entries[index]
      if (entry?.id === route.value.fullPath) entry.id = id
      return entry?.id !== id
    })
    if (wrong < 0) {
      if (pos !== pages.length - 1) moveToEntry(pages.length - 1)
      return
    }
    // Replaces an entry only if it is the last or the lowest one. Any other wrong entry is written by `pushState` from
    // the entry before it, which also removes all later entries.
    const isLast = pos === entries.length - 1
    if (pos === wrong && (isLast || wrong === 0)) writeEntry('replaceState', pages[wrong])
    else if (pos === wrong - 1) writeEntry('pushState', pages[wrong])
    else return moveToEntry(Math.max(0, wrong - 1))
    syncEntries()
  }

  function writeEntry(method: 'pushState' | 'replaceState', page: Page) {
    if (method === 'pushState') entries.length = ++pos
    const urlOf = ({ route }: Page) => route.value.fullPath
    const beneath = stack().slice(0, pos).map(urlOf)
    history[method]({ pos, id: page.id, beneath } satisfies EntryState, '', `${location.pathname}#${urlOf(page)}`)
    entries[pos] = { id: page.id, key: entryKeyAt(0) }
    excess = 0
  }

  function moveToEntry(target: number) {
    // Browsers keep only the last 50 or 100 entries. The app can't return to an entry that was dropped.
    const dropped = entries.length - history.length
    if (target < dropped) {
      entries.splice(0, dropped)
      excess += dropped
      return finishMove(pos - dropped)
    }
    // The browser may ignore a move, and then sends no event. After 500 ms, the app continues from the entry that the
    // browser shows.
    move = { target, timer: setTimeout(() => finishMove(shownPos() ?? pos), 500) }
    const key = entries[target]?.key
    const browser = navigation()
    // `history.go` counts from the current entry. If the shopper pressed the browser's back button at the same moment,
    // both steps would add up. `traverseTo` names the entry itself, so it is used if the browser has it.
    if (key && browser) {
      const { committed, finished } = browser.traverseTo(key)
      committed.catch(({ name }: Error) => {
        if (name !== 'InvalidStateError') return
        // The entry no longer exists. It was lost in a reload that began while a page was being opened, and the browser
        // reports this only now. The app's own entries begin after it.
        entries.splice(0, target + 1)
        finishMove(Math.max(0, pos - target - 1))
      })
      finished.catch(() => {})
    } else history.go(target - pos)
  }

  function finishMove(index: number) {
    clearTimeout(move?.timer)
    move = undefined
    pos = index
    syncEntries()
  }

  window.addEventListener('popstate', () => {
    const key = entryKeyAt(0)
    const entryPosition = shownPos()
    if (
      move &&
      (key ? key === entries[move.target]?.key : entryPosition === undefined || entryPosition === move.target)
    )
      return finishMove(move.target)
    if (entryPosition === undefined) {
      // The shopper has typed an address, and the browser has already added an entry for it.
      entries.length = ++pos
      entries.push({ key })
      return listener.onUrl(currentUrl())
    }
    const steps = pos - entryPosition
    pos = entryPosition
    // The shopper has moved before the app's own move. `history.go` counts from the entry that is shown, so the app's
    // move ends that many steps further back.
    if (move && !key) move.target -= steps
    if (steps > 0) listener.onBack(steps)
    else if (move) finishMove(entryPosition)
    else if (steps < 0) listener.onUrl(currentUrl())
  })

  return syncEntries
}
