import { withoutTail } from './address'
import type { Page } from './page'

/**
 * Makes the browser's entries follow the stack of pages: entry 0 shows the lowest page, the last one the top.
 * The stack is the truth; an entry that the browser shows without our doing is reported and judged there.
 */
interface Entry {
  /** The page that the entry stands for, or its address when it comes from before a reload. */
  id?: string
  /** The browser's own key of the entry, where it has one. */
  key?: string
}
interface EntryState {
  pos: number
  id: string
  /** The addresses of the pages under it, from the lowest on: a reload finds them again. */
  beneath?: string[]
}
interface Listener {
  onBack(steps: number): void
  /** The browser shows an address that the stack doesn't hold. */
  onAddress(address: string): void
}

/** Not in every web view yet: Chrome 102, iOS 26.2. */
interface Navigation {
  currentEntry: { key: string; index: number } | null
  entries(): { key: string }[]
  traverseTo(key: string): { committed: Promise<unknown>; finished: Promise<unknown> }
}
const navigation = () => (window as unknown as { navigation?: Navigation }).navigation

export const currentAddress = () => withoutTail(location.hash.slice(1)) || '/'
export const addressesBeneath = () => (history.state as EntryState | null)?.beneath ?? []

export function followStack(stack: () => readonly Page[], listener: Listener) {
  // A reload that was asked for before a page was pushed has that page's state, but may stand on the entry before.
  let pos = Math.min((history.state as EntryState | null)?.pos ?? 0, navigation()?.currentEntry?.index ?? Infinity)
  // Where their pages are found again they stay as they are: a phone that reloads once more meanwhile would lose the top one.
  const known = history.state ? [...addressesBeneath().slice(0, pos), currentAddress()] : []
  const entries: Entry[] = Array.from({ length: pos + 1 }, (_, at) => ({ id: known[at], key: keyOf(at - pos) }))
  /** Our own move that the browser has yet to make. */
  let move: { target: number; timer: ReturnType<typeof setTimeout> } | undefined

  function keyOf(offset: number) {
    const browser = navigation()
    const index = browser?.currentEntry?.index
    return index === undefined ? undefined : browser!.entries()[index + offset]?.key
  }

  /** Finds the index of the entry that the browser shows: its own `pos` is too high once lower entries were dropped. */
  function shownPos() {
    const state = history.state as EntryState | null
    const key = keyOf(0)
    const at = entries.findIndex((entry) => (key ? entry.key === key : entry.id === state?.id))
    return at < 0 ? (state?.pos ?? pos) : at
  }

  /** Corrects the lowest entry that differs from the stack, then the next, until the browser shows the top page. */
  function settle(): void {
    if (move) return
    const pages = stack()
    if (!pages.length) return
    const wrong = pages.findIndex(({ id, route }, at) => {
      const entry = entries[at]
      if (entry?.id === route.value.fullPath) entry.id = id
      return entry?.id !== id
    })
    if (wrong < 0) {
      if (pos !== pages.length - 1) moveTo(pages.length - 1)
      return
    }
    const isLast = pos === entries.length - 1
    if (pos === wrong && (isLast || wrong === 0)) write('replaceState', pages[wrong])
    else if (pos === wrong - 1) write('pushState', pages[wrong])
    else return moveTo(Math.max(0, wrong - 1))
    settle()
  }

  function write(method: 'pushState' | 'replaceState', page: Page) {
    if (method === 'pushState') entries.length = ++pos
    const addressOf = ({ route }: Page) => route.value.fullPath
    const beneath = stack().slice(0, pos).map(addressOf)
    history[method]({ pos, id: page.id, beneath } satisfies EntryState, '', `${location.pathname}#${addressOf(page)}`)
    entries[pos] = { id: page.id, key: keyOf(0) }
  }

  function moveTo(target: number) {
    // Browsers keep only the last 50 or 100 entries: there is no way to those below.
    const dropped = entries.length - history.length
    if (target < dropped) {
      entries.splice(0, dropped)
      pos -= dropped
      return settle()
    }
    // A move that the browser swallows sends no event.
    move = { target, timer: setTimeout(() => arrive(shownPos()), 500) }
    const key = entries[target]?.key
    const browser = navigation()
    // `go` counts from where the browser is; pressed in the same moment, its back button would add to our step.
    if (key && browser) {
      const { committed, finished } = browser.traverseTo(key)
      committed.catch(({ name }: Error) => {
        if (name !== 'InvalidStateError') return
        // Only now does the browser tell that such a reload has cost the entry: ours begin after it.
        entries.splice(0, target + 1)
        arrive(Math.max(0, pos - target - 1))
      })
      finished.catch(() => {})
    } else history.go(target - pos)
  }

  function arrive(at: number) {
    clearTimeout(move?.timer)
    move = undefined
    pos = at
    settle()
  }

  window.addEventListener('popstate', ({ state }) => {
    const at = shownPos()
    // Without a state, it may also be the entry from before the first page, to which we have gone back ourselves.
    if (!state && at !== move?.target) {
      // Typed by hand: the browser has already put a new entry on top.
      entries.length = ++pos
      entries.push({ key: keyOf(0) })
      listener.onAddress(currentAddress())
    } else if (move) arrive(at)
    else {
      const steps = pos - at
      pos = at
      if (steps > 0) listener.onBack(steps)
      else if (steps < 0) listener.onAddress(currentAddress())
    }
  })

  return settle
}
