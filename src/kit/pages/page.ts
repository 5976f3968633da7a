// Types of the page table (`PageRecord`) and of an open page (`Page`), and the function that creates an open page.
import {
  computed,
  markRaw,
  ref,
  shallowReactive,
  shallowRef,
  type Component,
  type ComponentPublicInstance,
  type Ref,
  type ShallowRef,
} from 'vue'
import type { Query } from './url'

/**
 * Names of all pages. The app's page table adds them in `src/router/given.ts`, so that a misspelt name is a type error.
 */
export interface PageTable {}
export type PageName = PageTable extends { name: infer Name extends string } ? Name : string

/**
 * Data that can be passed to a page in memory, by the page's name. `src/router/given.ts` lists them. The data are gone
 * after a reload. The page then has to load them itself, or to lead the shopper back.
 */
export interface PageGiven {}

/**
 * Parameters with which the app opens a page, by the page's name. Pages that aren't listed may still read some from a
 * link.
 */
export interface PageParams {}

/** Row of the page table. */
export interface PageRecord {
  /** Name by which the app opens the page. */
  name: PageName
  path: string
  /** Path of the page in the browser's address. */
  aliasPath: string
  title: string
  /**
   * Whether the page belongs to the tab bar. Once opened, a tab page stays alive until a logout. It is always at the
   * bottom of the stack.
   */
  isTab?: boolean
  /** Whether the page is alone on the stack without being a tab page. True only for the launch page. */
  isEntry?: boolean
  /** Whether only members can open the page. Guests are sent to the login. */
  needsLogin?: boolean
  /** Whether the page opens before the shopper's place is known. Other pages let the shopper choose a city first. */
  isPlaceless?: boolean
  /** Whether many shoppers open the page. Its code is loaded in advance, while the app has nothing else to do. */
  isLikely?: boolean
  pullDown?: boolean
  /** Whether the page is dark even by day. It is rendered dark before its code is loaded. */
  isDark?: boolean
  load: () => Promise<{ default: Component }>
}

export interface Route {
  /** Name of the page. Empty before the first page has opened. */
  name: PageName | ''
  path: string
  aliasPath: string
  /** `aliasPath` with the query, as in the browser's address. */
  fullPath: string
  query: Query
}

export interface PageScroll {
  scrollTop: number
}

export interface ShareCard {
  title?: string
  path?: string
  imageUrl?: string
}

interface PageEvents {
  show: () => void
  ready: () => void
  hide: () => void
  unload: () => void
  /** The network is back. A covered page gets this event when it is shown again. */
  online: () => void
  /**
   * The page may show old data. Either the server has refused an action on this page, or the server has just carried
   * out an action that the shopper started on another page.
   */
  outdated: () => void
  pullDown: () => void | Promise<unknown>
  scroll: (scroll: PageScroll) => void
  /** The shopper wants to go back. A handler that returns false keeps the page open. */
  backPress: () => boolean | void
  share: () => ShareCard
}
type Handlers = { [Event in keyof PageEvents]: Set<PageEvents[Event]> }

/**
 * Stages of an open page:
 * - waiting: on the stack, but not built yet, since the shopper hasn't seen it
 * - top: the page that the shopper uses
 * - covered: still rendered while another page slides over it
 * - hidden: alive, but paused and not rendered
 * - closing: no longer on the stack, but rendered until it has slid out
 */
type Stage = 'waiting' | 'top' | 'covered' | 'hidden' | 'closing'

/** Popup, sheet, dialog or preview that lies over a page. */
export interface Layer {
  element?: { readonly value: Element | null }
  /**
   * Whether the layer blocks the page beneath. The page can then not be scrolled, or reached by keyboards and screen
   * readers. Taps are blocked by the layer's own mask.
   */
  isModal: boolean
  /**
   * Called when the shopper wants to close the layer, such as by a step back. Returns false if the layer can't be
   * closed this way. The step back then closes the next layer or the page.
   */
  close: () => boolean | void
}

/** An open page. If two product pages are open, each has a `Page` of its own. */
export interface Page {
  readonly id: string
  readonly record: PageRecord
  readonly route: ShallowRef<Route>
  /** Data that were passed to the page in memory. They are never in its address, and are gone after a reload. */
  readonly given: Query
  readonly stage: Ref<Stage>
  readonly isTop: Readonly<Ref<boolean>>
  /**
   * Whether the page is closed, such as after a step back or a logout. It may still slide out, and responses may still
   * arrive. Code that has waited for such a response must stop.
   */
  isClosed: boolean
  /** Element in which the page's content scrolls. */
  readonly scroller: ShallowRef<HTMLElement | null>
  /**
   * Element that contains popups and everything else that lies over the page, so that they are hidden together with it.
   */
  readonly overlay: ShallowRef<HTMLElement | null>
  /** Functions that the page's component exposes to other pages. `null` until the page is built. */
  readonly exposed: ShallowRef<(ComponentPublicInstance & Query) | null>
  /** Open layers, such as popups, the newest last. */
  readonly layers: Set<Layer>
  /** Whether one of the layers blocks the page. */
  readonly isBlocked: boolean
  /** Number of layers opened so far. Each new layer gets this number as its `z-index`. */
  layerCount: number
  /** Title for screen readers and for the browser's tab. */
  readonly title: Ref<string>
  /** Whether the top of the page is dark, even by day. The clock and icons of the phone's status bar are then light. */
  readonly hasDarkTop: Ref<boolean>
  /**
   * Whether the shopper has entered something on the page, or has begun to choose a product's variant. Logins and links
   * must not discard it.
   */
  readonly hasUnsavedInput: Ref<boolean>
  on<Event extends keyof PageEvents>(event: Event, handler: PageEvents[Event]): () => void
  emit<Event extends keyof PageEvents>(
    event: Event,
    ...args: Parameters<PageEvents[Event]>
  ): ReturnType<PageEvents[Event]>[]
  /**
   * Calls the `backPress` handlers, the newest first. Returns true as soon as one of them has handled the step back,
   * such as by closing a popup.
   */
  handleBackPress(): boolean
  scrollTo(top: number, duration?: number): void
}

let openedCount = 0
const start = Date.now().toString(36)

export function createPage(record: PageRecord, route: Route, given: Query = {}): Page {
  const stage = ref<Stage>('waiting')
  const scroller = shallowRef<HTMLElement | null>(null)
  const layers = shallowReactive(new Set<Layer>())
  const handlers: Handlers = {
    show: new Set(),
    ready: new Set(),
    hide: new Set(),
    unload: new Set(),
    online: new Set(),
    outdated: new Set(),
    pullDown: new Set(),
    scroll: new Set(),
    backPress: new Set(),
    share: new Set(),
  }
  return markRaw<Page>({
    id: `${start}-${++openedCount}`,
    record,
    route: shallowRef(route),
    given,
    stage,
    isTop: computed(() => stage.value === 'top'),
    isClosed: false,
    scroller,
    overlay: shallowRef(null),
    exposed: shallowRef(null),
    layers,
    get isBlocked() {
      return [...layers].some(({ isModal }) => isModal)
    },
    layerCount: 0,
    title: ref(record.title),
    hasDarkTop: ref(!!record.isDark),
    hasUnsavedInput: ref(false),
    on(event, handler) {
      handlers[event].add(handler)
      return () => handlers[event].delete(handler)
    },
    emit(event, ...args) {
      const results: never[] = []
      for (const handler of Array.from(handlers[event])) {
        try {
          results.push((handler as (...args: unknown[]) => never)(...args))
        } catch (error) {
          console.error(`${record.name}, ${event}`, error) // an error in one handler must not stop the others
        }
      }
      return results
    },
    handleBackPress() {
      return [...handlers.backPress].reverse().some((handler) => handler() === false)
    },
    scrollTo(top, duration = 0) {
      scroller.value?.scrollTo({ top, behavior: duration > 0 ? 'smooth' : 'instant' })
    },
  })
}
