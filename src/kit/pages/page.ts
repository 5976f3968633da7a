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
import type { Query } from './address'

/** The app's page table names its pages here, so that a misspelt name is a type error. */
export interface PageTable {}
export type PageName = PageTable extends { name: infer Name extends string } ? Name : string

/** What a page can be handed in memory, by its name: one that isn't listed, nothing. Each must also work without. */
export interface PageGiven {}

/** What a page reads of its address, by the page's name: of one that isn't listed, nothing. */
export interface PageParams {}

/** One row of the page table. */
export interface PageRecord {
  /** The name by which the page is opened. */
  name: PageName
  path: string
  /** The page's address in a browser. */
  aliasPath: string
  title: string
  /** One of the tab pages: kept alive once opened, and always the lowest page of the stack. */
  isTab?: boolean
  /** A page that stands alone at the bottom without being a tab: the splash. */
  isEntry?: boolean
  /** Only members get in; guests are led to the login. */
  needsLogin?: boolean
  /** Of use to a shopper whose place is unknown. */
  isPlaceless?: boolean
  /** Many go there: its code is fetched while the app has nothing to do. */
  isLikely?: boolean
  pullDown?: boolean
  /** By day, too, and before its code is here. */
  isDark?: boolean
  load: () => Promise<{ default: Component }>
}

export interface Route {
  /** Empty before the first page has opened. */
  name: PageName | ''
  path: string
  aliasPath: string
  /** The alias with its query, as it stands in the address. */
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
  /** The network is back. Covered pages hear of it when they are shown. */
  online: () => void
  /**
   * The page may show what has changed meanwhile: the server has refused what was done here, or has just done what was sent
   * from a page that the shopper has left for this one.
   */
  outdated: () => void
  pullDown: () => void | Promise<unknown>
  scroll: (scroll: PageScroll) => void
  /** Asked before the shopper's step back; false has used up the press. */
  backPress: () => boolean | void
  share: () => ShareCard
}
type Handlers = { [Event in keyof PageEvents]: Set<PageEvents[Event]> }

/**
 * - waiting: on the stack, but nobody has seen it yet, so nothing is built
 * - top: the one page that the shopper uses
 * - covered: still drawn while another page slides over it
 * - hidden: alive, not drawn, paused
 * - closing: off the stack, drawn until its slide has ended
 */
type Stage = 'waiting' | 'top' | 'covered' | 'hidden' | 'closing'

/** Something that lies over a page: popup, sheet, dialog, preview. */
export interface Layer {
  element?: { readonly value: Element | null }
  /** The page beneath stands still, out of reach for finger, keyboard and reader. */
  isModal: boolean
  /** The shopper wants to leave it; false when it isn't theirs to close. */
  close: () => boolean | void
}

/** One living page. Two pages of one name are two of these. */
export interface Page {
  readonly id: string
  readonly record: PageRecord
  readonly route: ShallowRef<Route>
  /** What the opener handed over in memory: never in the address, and gone after a reload. */
  readonly given: Query
  readonly stage: Ref<Stage>
  readonly isTop: Readonly<Ref<boolean>>
  /**
   * The shopper has gone back past it, or is somebody else by now. It may still slide out, and its answers still come: what
   * waits for one goes no further.
   */
  isLeft: boolean
  /** The page's scrolling element. */
  readonly scroller: ShallowRef<HTMLElement | null>
  /** Popups and everything else that lies over the page are drawn in here, so that they hide with it. */
  readonly overlay: ShallowRef<HTMLElement | null>
  /** What the page component exposes, for the page above it. */
  readonly exposed: ShallowRef<(ComponentPublicInstance & Query) | null>
  /** Those that are open, the newest last. */
  readonly layers: Set<Layer>
  /** One of them holds it still. */
  readonly isStill: boolean
  layerCount: number
  /** By which it is told to whoever has it read aloud. */
  readonly title: Ref<string>
  /** Its top is dark, also by day: the phone's clock and signs are light there. */
  readonly hasDarkTop: Ref<boolean>
  /** The shopper has typed or chosen something here, which no login and no link takes away. */
  readonly isFilled: Ref<boolean>
  on<Event extends keyof PageEvents>(event: Event, handler: PageEvents[Event]): () => void
  tell<Event extends keyof PageEvents>(
    event: Event,
    ...args: Parameters<PageEvents[Event]>
  ): ReturnType<PageEvents[Event]>[]
  /** Newest handler first; true when one of them has used up the press. */
  refusesBack(): boolean
  scrollTo(top: number, duration?: number): void
}

let opened = 0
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
    id: `${start}-${++opened}`,
    record,
    route: shallowRef(route),
    given,
    stage,
    isTop: computed(() => stage.value === 'top'),
    isLeft: false,
    scroller,
    overlay: shallowRef(null),
    exposed: shallowRef(null),
    layers,
    get isStill() {
      return [...layers].some(({ isModal }) => isModal)
    },
    layerCount: 0,
    title: ref(record.title),
    hasDarkTop: ref(!!record.isDark),
    isFilled: ref(false),
    on(event, handler) {
      handlers[event].add(handler)
      return () => handlers[event].delete(handler)
    },
    tell(event, ...args) {
      const answers: never[] = []
      for (const handler of Array.from(handlers[event])) {
        try {
          answers.push((handler as (...args: unknown[]) => never)(...args))
        } catch (error) {
          console.error(`${record.name}, ${event}`, error) // one broken part must not silence the others
        }
      }
      return answers
    },
    refusesBack() {
      return [...handlers.backPress].reverse().some((handler) => handler() === false)
    },
    scrollTo(top, duration = 0) {
      scroller.value?.scrollTo({ top, behavior: duration > 0 ? 'smooth' : 'instant' })
    },
  })
}
