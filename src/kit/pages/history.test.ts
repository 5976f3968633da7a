/*
 * Runs the router against a simulated browser history and checks that the browser's entries match
 * the open pages after hasty back presses. The stubs share `entries` and `index`: writes change
 * them at once, while moves change them 50 ms later and then send `popstate`. Fake timers drive
 * these delays, so a test can press a button in the middle of a move. The router starts once, so
 * its stack and the history carry over from test to test.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest'
import { router, startRouter } from './router'

// Simulates the browser's history. Each move to another entry takes 50 ms.
const entries = [{ key: '0', state: null as unknown, url: '/#/' }]
let index = 0
/**
 * Keys aren't reused after entries are cut off, so `traverseTo` can't reach a newer entry by an
 * old key.
 */
let keyCount = 0
/** Moves that the app has requested. Some browsers cancel them when the shopper presses the back button. */
const ownMoves: ReturnType<typeof setTimeout>[] = []
let cancelsOwnMoves = false

/**
 * The target is computed when the move ends, not when it is requested. So two steps of -1 from
 * index 3 add up and end at 1, but a move to a key ends at that entry.
 */
const moveTo = (findTarget: () => number) =>
  setTimeout(() => {
    const target = findTarget()
    // A target outside the list, such as -1, changes nothing and sends no event.
    if (!entries[target]) return
    index = target
    window.dispatchEvent(new PopStateEvent('popstate', { state: entries[target].state }))
  }, 50)
function pressBrowserButton(steps: number) {
  if (cancelsOwnMoves) ownMoves.forEach(clearTimeout)
  moveTo(() => index + steps)
}

vi.useFakeTimers()
vi.stubGlobal('location', {
  pathname: '/',
  get hash() {
    return entries[index]!.url.slice(1)
  },
})
vi.stubGlobal('history', {
  get state() {
    return entries[index]!.state
  },
  get length() {
    return entries.length
  },
  go: (steps: number) => void ownMoves.push(moveTo(() => index + steps)),
  replaceState: (state: unknown, _: string, url: string) => Object.assign(entries[index]!, { state, url }),
  pushState: (state: unknown, _: string, url: string) =>
    entries.splice(++index, Infinity, { key: String(++keyCount), state, url }),
})
const navigation = {
  get currentEntry() {
    return { key: entries[index]!.key, index }
  },
  entries: () => entries,
  traverseTo(key: string) {
    ownMoves.push(moveTo(() => entries.findIndex((entry) => entry.key === key)))
    // Both promises resolve at once, even if the move is cancelled later. The app learns of the
    // end from `popstate` or its own timer.
    return { committed: Promise.resolve(), finished: Promise.resolve() }
  },
}

beforeAll(() => {
  vi.stubGlobal('navigation', navigation)
  const records = (['Index', 'Mine', 'Common', 'AboutUs'] as const).map((name, at) => {
    return { name, path: name, aliasPath: `/${name}`, title: '', isTab: at < 2, load: async () => ({ default: {} }) }
  })
  return startRouter({
    records,
    moreRecords: async () => [],
    home: 'Index',
    cleanParams: (params) => params,
    guard: () => {},
    mayReturnTo: () => true,
    afterNavigation: () => {},
  })
})

/**
 * The first back press removes the sheet and this handler. It returns false, so the page stays
 * open until the next press.
 */
function openSheet() {
  const page = router.pages.at(-1)!
  const sheet = { isModal: true, close: () => false }
  page.layers.add(sheet)
  const stopListening = page.on('backPress', () => {
    page.layers.delete(sheet)
    stopListening()
    return false
  })
}

/** Waits until all moves have ended. Returns the addresses of the browser's entries, and those of the open pages. */
async function settledUrls() {
  await vi.advanceTimersByTimeAsync(3000)
  const open = router.pages.map(({ route }) => `/#${route.value.fullPath}`)
  if (open.length === 1 && router.pages[0]!.isBlocked) open.push(open[0]!) // a popup over the lowest page has its own entry
  return { inBrowser: entries.slice(0, index + 1).map(({ url }) => url), open }
}

describe.each([
  ['a new browser', navigation, false],
  ['a new browser that cancels the app’s moves', navigation, true],
  ['an older browser', undefined, false],
  ['an older browser that cancels the app’s moves', undefined, true],
])('in %s', (_, api, cancels) => {
  beforeAll(() => {
    vi.stubGlobal('navigation', api)
    cancelsOwnMoves = cancels
  })

  // With pauses of 0 and 30 ms, the second press comes before the first move has ended. With 60
  // and 90 ms, it comes after.
  test.each([0, 30, 60, 90])('two steps back, %i ms apart, close a sheet and the page beneath it', async (pause) => {
    await router.pushTab('Index')
    for (const name of ['Common', 'AboutUs', 'Common'] as const) await router.push(name)
    openSheet()
    await settledUrls()
    pressBrowserButton(-1)
    await vi.advanceTimersByTimeAsync(pause)
    pressBrowserButton(-1)
    const left = ['/#/Index', '/#/Common', '/#/AboutUs']
    expect(await settledUrls()).toEqual({ inBrowser: left, open: left })
  })

  test('hasty moves leave an entry for each open page', async () => {
    let state = 7919
    // The fixed seed repeats the same sequence in each run. The first `random(8)` turns 7919 into
    // 626273788, which is 0.29 of the modulus, so it returns 2 and picks `pushTab`.
    const random = (below: number) => {
      state = (state * 1103515245 + 12345) % 2147483648
      return Math.floor((state / 2147483648) * below)
    }
    const moves = [
      () => router.push(`/Common?at=${random(100)}`),
      () => router.push('AboutUs'),
      () => router.pushTab(random(2) ? 'Index' : 'Mine'),
      () => router.pressBack(),
      () => pressBrowserButton(-1),
      () => pressBrowserButton(-1),
      () => pressBrowserButton(1),
      openSheet,
    ]
    for (let round = 0; round < 100; round++) {
      for (let count = 0; count < 30; count++) {
        // Isn't awaited, so that moves overlap.
        void moves[random(moves.length)]!()
        if (random(2)) await vi.advanceTimersByTimeAsync(random(100))
      }
      const { inBrowser, open } = await settledUrls()
      expect(inBrowser).toEqual(open)
    }
  })
})
