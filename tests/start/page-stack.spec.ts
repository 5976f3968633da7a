/*
 * Checks that the app's own stack of pages stays in step with the browser's history, whichever way
 * the shopper moves. The tests open, close, replace and reload pages, often without waiting for
 * one move to end before the next begins. They then call `waitUntilStill`, which reads the router,
 * the address, the history position and the visible pages until they agree twice in a row, and
 * compare the result with the expected stack. Before the tests, the home page is put in place of
 * the first history entry, so most of them start from the stack `Index`.
 */
import { expect, test, type Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import { openPage, openTab, pageNamed, topPageQuery } from '../shopper'

/** Returns what the shopper sees, together with the app's stack of pages and the browser's history. */
const readNavigationState = (page: Page) =>
  page.evaluate(() => {
    const { router } = window.$utils
    // Covered pages stay in the document but are hidden, so at rest this list should hold the top
    // page alone.
    const rendered = [...document.querySelectorAll<HTMLElement>('.page')].filter(
      (element) => getComputedStyle(element).visibility === 'visible',
    )
    // `pos` counts from 0, so the third page has `pos` 2 and depth 3. If the history entry has no
    // state, depth becomes NaN, which matches no stack length, and `waitUntilStill` keeps waiting.
    return {
      isOpening: router.isOpening,
      stack: router.pages.map((page) => page.record.name),
      address: decodeURIComponent(location.hash.slice(1)),
      isFollowed: location.hash.slice(1) === router.currentRoute.fullPath,
      depth: history.state?.pos + 1,
      seen: rendered.map((element) => element.dataset.page),
    }
  })

/**
 * Waits until nothing opens, slides or changes any more. Then, the visible page, the stack, the address and the history
 * must agree.
 */
async function waitUntilStill(page: Page) {
  // Holds the reading of the previous round. It is undefined in the first round, so the comparison
  // fails there and at least two readings, 250 ms apart, are needed.
  let last: Awaited<ReturnType<typeof readNavigationState>> | undefined
  await expect(async () => {
    const before = last
    // Assigned before the checks, so that a round that fails them still serves as the comparison
    // for the next one.
    last = await readNavigationState(page)
    const { stack } = last
    expect(last).toMatchObject({ isOpening: false, isFollowed: true, depth: stack.length, seen: [stack.at(-1)] })
    expect(last).toEqual(before)
  }).toPass({ intervals: [250], timeout: 15_000 })
  return last!
}

test.beforeEach(async ({ page, baseURL }) => {
  // Replaces the first page in the browser's history, so that no step back leads out of the app, as on a phone.
  await page.evaluate((address) => location.replace(address), `${baseURL}/#/index`)
  await expect(pageNamed(page, 'Index')).toBeVisible()
})

test('pages open on top of each other, and the browser’s back and forward buttons move through them', async ({
  page,
}) => {
  await openPage(page, 'ProductDetail', { mpId: 1 })
  await waitUntilStill(page)
  await openPage(page, 'ProductDetail', { mpId: 2 })
  expect(await waitUntilStill(page)).toMatchObject({
    stack: ['Index', 'ProductDetail', 'ProductDetail'],
    address: '/product/detail?mpId=2',
    depth: 3,
    seen: ['ProductDetail'],
  })
  await page.goBack()
  expect(await waitUntilStill(page)).toMatchObject({
    stack: ['Index', 'ProductDetail'],
    address: '/product/detail?mpId=1',
  })
  await page.goForward()
  expect(await waitUntilStill(page)).toMatchObject({ stack: ['Index', 'ProductDetail', 'ProductDetail'] })
  // Opening a tab drops the pages above it, and the history has to go back with them: from depth 3
  // to depth 1.
  await openTab(page, 'Cart')
  expect(await waitUntilStill(page)).toMatchObject({ stack: ['Cart'], address: '/cart', depth: 1 })
})

test('pages that open and close at the same moment leave the right stack', async ({ page }) => {
  for (const mpId of [1, 2]) {
    await openPage(page, 'ProductDetail', { mpId })
    await waitUntilStill(page)
  }
  // Both steps back are called in the same script run, so the second comes before the browser has
  // carried out the first. Together they must close two pages, not one.
  await page.evaluate(() => {
    const { router } = window.$utils
    router.back()
    router.back()
  })
  await expect.poll(() => readNavigationState(page)).toMatchObject({ stack: ['Index'], depth: 1, seen: ['Index'] })
  // None of these calls waits for the one before. Taken in order, AboutUs opens and closes, Common
  // opens, then AboutUs opens and closes again, which leaves Index and Common.
  await page.evaluate(() => {
    const { router } = window.$utils
    void router.push('AboutUs')
    router.back()
    void router.push('Common')
    void router.push('AboutUs')
    router.back()
  })
  expect(await waitUntilStill(page)).toMatchObject({ stack: ['Index', 'Common'] })
})

test('a new page gets the focus, and a step back returns it to the pressed button', async ({ page }) => {
  await openPage(page, 'AboutUs')
  await expect(pageNamed(page, 'AboutUs')).toBeFocused()
  const terms = page.getByRole('button', { name: '隐私政策' })
  await terms.press('Enter')
  await expect(pageNamed(page, 'UserRule')).toBeFocused()
  await page.getByRole('button', { name: '返回' }).press('Enter')
  await expect(terms).toBeFocused()
})

test('a link opens its page above the home page, also after a reload', async ({ page }) => {
  await page.goto('/#/about-us?from=mail')
  expect(await waitUntilStill(page)).toMatchObject({
    stack: ['Index', 'AboutUs'],
    address: '/about-us?from=mail',
    depth: 2,
  })
  // The address above differs from the previous one only after the `#`, so the browser kept the
  // document. The reload makes the app start at this address.
  await page.reload()
  expect(await waitUntilStill(page)).toMatchObject({ stack: ['Index', 'AboutUs'], depth: 2 })
  await page.goBack()
  expect(await waitUntilStill(page)).toMatchObject({ stack: ['Index'], address: '/index', seen: ['Index'] })
  // An unknown address must lead to the home page without leaving an extra entry in the stack.
  await page.goto('/#/no-such-page')
  expect(await waitUntilStill(page)).toMatchObject({ stack: ['Index'], address: '/index' })
})

test('after a reload, each step back still closes one page', async ({ page }) => {
  await openTab(page, 'Mine')
  await openPage(page, 'SearchResult', { keyword: '苹果' })
  await openPage(page, 'Common')
  await waitUntilStill(page)
  await openPage(page, 'AboutUs')
  await waitUntilStill(page)
  // Each round reloads, checks the full stack and closes one page, so the result of one round is
  // the stack that the next one expects. The reload in between makes the app rebuild its stack
  // every time.
  for (const stack of [
    ['Mine', 'SearchResult', 'Common', 'AboutUs'],
    ['Mine', 'SearchResult', 'Common'],
    ['Mine', 'SearchResult'],
  ]) {
    await page.reload()
    expect(await waitUntilStill(page)).toMatchObject({ stack })
    await page.goBack()
    expect(await waitUntilStill(page)).toMatchObject({ stack: stack.slice(0, -1) })
  }
})

test('all pages stay open if the browser reloads the app again while it starts', async ({ page }) => {
  await openPage(page, 'Common')
  await openPage(page, 'AboutUs')
  await waitUntilStill(page)
  // Reloads the app as soon as the browser moves through its history during the start. If the address of another page
  // were current at that moment, the next start would open that page.
  await page.addInitScript(() => {
    const reloadDuringStart = (event: Event) => {
      // This listener is added before the app's scripts run, so it comes first and can keep the
      // event from listeners that were added to the window later.
      event.stopImmediatePropagation()
      location.reload()
    }
    window.addEventListener('popstate', reloadDuringStart, { once: true })
    // Disarms the trap once the start is over, so that an ordinary step back later doesn't reload
    // the app.
    setTimeout(() => window.removeEventListener('popstate', reloadDuringStart), 2000)
  })
  await page.reload()
  expect(await waitUntilStill(page)).toMatchObject({ stack: ['Index', 'Common', 'AboutUs'] })
})

/**
 * Ways to reload the app while it is still starting. The browser then puts the page on top into the lowest entry of its
 * history, from which a step back would leave the app.
 */
const hastyReloads = {
  'while the first history entries are written': async (tab: Page) => {
    await tab.addInitScript(() => {
      // `sessionStorage` outlives the reload while this script runs again in the new document.
      // Without the mark, the app would reload endlessly.
      if (sessionStorage.isReloaded) return
      const write = history.replaceState
      history.replaceState = (...entry) => {
        // Puts the browser's own method back first, so that the delayed write below doesn't end up
        // in this function again.
        history.replaceState = write
        sessionStorage.isReloaded = 'true'
        location.reload()
        // Blocks the script for a second, so that the app can't go on to its next step while the
        // reload gets under way.
        for (const end = Date.now() + 1000; Date.now() < end;);
        history.replaceState(...entry)
      }
    })
    await tab.goto('/#/about-us')
    // Waits for the second document. Otherwise the checks that follow could still read the first
    // one.
    await tab.waitForFunction(() => performance.getEntriesByType('navigation')[0].toJSON().type === 'reload')
  },
  'right after the first history entries are written': async (tab: Page) => {
    let documents = 0
    // Must listen before the first navigation. The counter rises only for navigation requests, so
    // `goto` makes it 1 and the reload makes it 2.
    const secondRequest = tab.waitForRequest((request) => request.isNavigationRequest() && ++documents === 2)
    // Holds the scripts back until the reload has asked for its document.
    await tab.route('/assets/*.js', (route) => secondRequest.then(() => route.continue()))
    // Waits only for the start of the document, since the scripts held back would delay its load
    // event.
    await tab.goto('/#/about-us', { waitUntil: 'commit' })
    await tab.locator('.first').waitFor({ state: 'attached' })
    // Delays the reloaded document by 1.5 seconds. The scripts are released as soon as it is
    // requested, so they can still run in the old document during that time.
    await tab.route('/', (route) => setTimeout(() => void route.continue(), 1500))
    await tab.reload()
  },
}
for (const [name, reloadHastily] of Object.entries(hastyReloads))
  test(`a step back stays in the app after a reload ${name}`, async ({ context }) => {
    // A new tab has an untouched history. In the usual one, the step before each test has already
    // put the home page into the first entry.
    const tab = await context.newPage()
    await reloadHastily(tab)
    expect(await waitUntilStill(tab)).toMatchObject({ stack: ['Index', 'AboutUs'] })
    await openTab(tab, 'Mine')
    expect(await waitUntilStill(tab)).toMatchObject({ stack: ['Mine'], address: '/mine' })
    await openPage(tab, 'Common')
    await waitUntilStill(tab)
    await tab.goBack()
    expect(await waitUntilStill(tab)).toMatchObject({ stack: ['Mine'], address: '/mine' })
  })

for (const browser of ['new', 'older'])
  test(`steps back work in ${browser} browsers even if the oldest history entries were dropped`, async ({ page }) => {
    if (browser === 'older') {
      // Hides the Navigation API, so that the app has to do without it. Init scripts work only in
      // documents loaded afterwards, hence the reload.
      await page.addInitScript(() => Object.defineProperty(window, 'navigation', { value: undefined }))
      await page.reload()
      await expect(pageNamed(page, 'Index')).toBeVisible()
    }
    for (const isReloaded of [false, true]) {
      await page.evaluate(async () => {
        // With 55 more pages the stack is higher than the 50 history entries that Chromium keeps,
        // so the entry of the lowest page is gone when the tab opens. The depth still fits the
        // stack, as it comes from the stored position and not from the history's length.
        for (let index = 0; index < 55; index++) await window.$utils.router.push('Common')
      })
      await waitUntilStill(page)
      if (isReloaded) {
        await page.reload()
        await waitUntilStill(page)
      }
      await openTab(page, 'Mine')
      expect(await waitUntilStill(page)).toMatchObject({ stack: ['Mine'], address: '/mine' })
      await openPage(page, 'AboutUs')
      await waitUntilStill(page)
      await page.goBack()
      expect(await waitUntilStill(page)).toMatchObject({ stack: ['Mine'], address: '/mine' })
    }
  })

test('numbers in a page’s parameters arrive as text, lists and records as they were', async ({ page }) => {
  // The text holds characters that have a meaning of their own in an address, and `looksLikeList`
  // must not be turned into a list just because it reads like one.
  const params = { n: 5, text: '50% & + #中文', list: [1], looksLikeList: '[1]', nested: { a: { b: [] } }, none: '' }
  await openPage(page, 'AboutUs', params)
  await waitUntilStill(page)
  const expected = { n: '5', text: '50% & + #中文', list: [1], looksLikeList: '[1]', nested: { a: { b: [] } } }
  // Empty values don't arrive: `none` is missing from the expected record, and `nested` has lost
  // its empty list `b`.
  expect(await topPageQuery(page)).toEqual({ ...expected, nested: { a: {} } })
  await page.reload()
  await waitUntilStill(page)
  expect(await topPageQuery(page)).toMatchObject({ text: params.text, list: [1], looksLikeList: '[1]' })
})

// Random moves find more faults than any list of cases. Whatever the shopper does, the stack, the address and the
// history must agree in the end.
for (const seed of [1, 2, 3])
  test(`the open pages, the URL and the history agree after 60 random moves, seed ${seed}`, async ({ page }) => {
    let state = seed * 7919
    // Returns a whole number from 0 to `below` - 1. The same seed gives the same sequence in each
    // run, so a failing one can be repeated. With seed 1 the state goes from 7919 to 626273788,
    // about 0.29 of the range, so the first `random(9)` is 2 and picks `replace`.
    const random = (below: number) => {
      state = (state * 1103515245 + 12345) % 2147483648
      return Math.floor((state / 2147483648) * below)
    }
    const names = ['ProductDetail', 'Search', 'AboutUs', 'Common'] as const
    const tabs = ['Cart', 'Mine', 'Index'] as const
    /** Opens a page without waiting for it. */
    const startNavigation = (method: 'push' | 'replace' | 'replaceAll' | 'pushTab', name: PageName, params = {}) =>
      page.evaluate(([way, to]) => void window.$utils.router[way](to), [method, { name, params }] as const)
    // The arguments are drawn when a move runs, not when this list is built. Adding or removing a
    // move therefore changes the whole sequence of a seed.
    const moves = [
      () => startNavigation('push', names[random(4)], { at: random(100) }),
      () => startNavigation('push', names[random(4)]),
      () => startNavigation('replace', names[random(4)]),
      () => page.evaluate(() => void window.$utils.router.pressBack()),
      () => page.evaluate(() => history.back()),
      () => page.evaluate(() => history.forward()),
      () => startNavigation('pushTab', tabs[random(3)]),
      () => startNavigation('replaceAll', names[random(4)]),
      () => page.evaluate((number) => void (location.hash = `/about-us?typed=${number}`), random(100)),
    ]
    // The second round starts from whatever stack and history the first one left, which is rarely
    // a lone home page.
    for (let round = 0; round < 2; round++) {
      for (let count = 0; count < 60; count++) {
        await moves[random(moves.length)]()
        // About half of the moves get a pause of up to 59 ms, so some meet a finished navigation
        // and others interrupt one.
        if (random(2)) await page.waitForTimeout(random(60))
      }
      await waitUntilStill(page)
    }
  })
