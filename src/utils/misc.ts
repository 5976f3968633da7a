import { groupBy } from './group-by'
import { minCache } from './min-cache'

type Fields = Record<string, any>
type Callback = (...args: any[]) => unknown

export const maskMobile = (mobile: string): string => mobile.replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2')

/** Returns the member's mobile number, with its middle digits hidden. */
export const getMobile = (): string => maskMobile(String(minCache.get('mobile') ?? ''))

/** Whether the customer-service chat is offered. */
export const kefuSwitch = (): boolean => !!minCache.get('appInfo')?.sobotSwitch

/**
 * Sort orders for the products in a block of stores: the `productSortType` of the search, by the `ruleSort` in the
 * block's settings.
 */
export const saleStatus: Record<number, string> = { 1: '10', 2: '14', 3: '13', 4: '16', 5: '15' }

const lastRuns = new WeakMap<Callback, number>()

/**
 * Runs the function, unless it ran less than `wait` ms ago. Pass the same function object each time, since each
 * function has its own waiting time.
 */
export function throttle(run: () => unknown, wait: number): void {
  const now = Date.now()
  if (now - (lastRuns.get(run) ?? -Infinity) < wait) return
  lastRuns.set(run, now)
  run()
}

export const orderNoSuffix = (): string => `${Date.now()}${String(Math.floor(Math.random() * 10000)).padStart(4, '0')}`

/** Groups the items by a key, in the order in which the keys first occur. */
export const groupListBy = <T>(list: readonly T[], keyOf: (item: T) => unknown): T[][] => [
  ...groupBy(list, (item) => JSON.stringify(keyOf(item))).values(),
]

/**
 * Builds a tree from a list. If an item's parent isn't in the list, the item becomes a root, so that none gets lost.
 */
export function buildTree<T extends object>(
  list: readonly T[],
  idKey = 'id',
  childrenKey = 'children',
  parentKey = 'parentId',
  rootId: string | number = '',
): T[] {
  const nodes = list.map((item): Fields => ({ ...item, [childrenKey]: [] }))
  const byId = new Map(nodes.map((node) => [String(node[idKey]), node]))
  const roots: Fields[] = []
  for (const node of nodes) {
    const parentId = String(node[parentKey])
    const parent = parentId === String(rootId) ? undefined : byId.get(parentId)
    ;(parent ? parent[childrenKey] : roots).push(node)
  }
  return roots as T[]
}

/**
 * Returns the items of a tree as a list, each before its children. Changes the items themselves: each gets its level
 * (`_level`), the id of its parent, and an unchanged copy of itself (`raw`). Items with children also get
 * `_hasChildren`.
 */
export function flattenTree<T extends object>(
  tree: readonly T[],
  idKey = 'id',
  childrenKey = 'children',
  parentKey = 'parentId',
  parentId: unknown = '',
  level = 1,
): (T & Fields)[] {
  return tree.flatMap((item) => {
    const node: Fields = item
    node.raw = JSON.parse(JSON.stringify(item))
    node[parentKey] = parentId
    node._level = level
    const children = node[childrenKey]
    if (!children?.length) return [node as T & Fields]
    node._hasChildren = true
    return [node as T & Fields, ...flattenTree<T>(children, idKey, childrenKey, parentKey, node[idKey], level + 1)]
  })
}

const timers = new WeakMap<Callback, ReturnType<typeof setTimeout>>()

export const miscUtils = {
  /**
   * Runs the function `wait` ms after the last call. Pass the same function object each time, since each function has
   * its own timer.
   */
  debounce(run: () => unknown, wait: number) {
    clearTimeout(timers.get(run))
    const timer = setTimeout(run, wait)
    timers.set(run, timer)
    return timer
  },

  changeStr: (text: string) => text.charAt(0).toUpperCase() + text.slice(1),

  flatten: (list: readonly unknown[]): unknown[] => list.flat(Infinity),

  isFunction: (value: unknown): value is Callback => Object.prototype.toString.call(value) === '[object Function]',

  /** Opens the installed app from a web page. */
  h5GoApp(path = 'abc') {
    const link = `varnel://${path}`
    if (/android/i.test(navigator.userAgent)) location.href = link
    if (!/iphone|ipod|ipad/i.test(navigator.userAgent)) return
    const left = Date.now()
    location.href = link
    setTimeout(() => {
      // If 5 seconds have passed instead of 1.5, the browser has paused the page, since the app has opened.
      if (Date.now() - left >= 5000) window.close()
    }, 1500)
  },

  /** Returns the video's first frame as a picture. */
  getVideoPoster: async (video: string) => (await import('@/kit/media')).getVideoFrame(video),
}
