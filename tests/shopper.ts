import { randomInt, randomUUID } from 'node:crypto'
import { expect, test as base, type BrowserContext, type Locator, type Page, type Route } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import type { LoggedRequest, PlannedResponse } from '../sandbox/control'
import { removeNewFunctionsScript } from './older-phone'

export { expect }

interface Login {
  ut: string
  memberId: number
  mobile?: string
}

export interface Sandbox {
  /**
   * Returns the requests to a path that belong to this story: those of the app on both phones, and those of
   * `getFromServer` and `postToServer`.
   */
  requests(path: string): Promise<LoggedRequest[]>
  /**
   * Plans the sandbox's next responses to this story. They apply to the app, and to `getFromServer` and `postToServer`
   * as well.
   */
  planResponse(plan: PlannedResponse): Promise<void>
  /**
   * Logs a member in, with the same data that the login page would store, and returns the login token. Without a mobile
   * number, or with an unknown one, the member is new.
   * If the app isn't open yet, it starts with this login. `page.request` uses the login from now on, too.
   */
  logIn(
    page: Page,
    member?: { mobile?: string; hasAddresses?: boolean; makerStatus?: number; eggs?: number },
  ): Promise<string>
  /** Returns the latest verification code for a mobile number or e-mail address. Waits until a code was sent. */
  codeFor(to: string): Promise<string>
  /**
   * Presses buttons of the operator's page (`/sandbox/`), one after the other, such as `press('orders', orderCode,
   * '付款', '发货')`.
   */
  press(section: string, id: unknown, ...buttons: string[]): Promise<void>
  /** Returns the time by the shop's clock, which may differ from the machine's. */
  now(): Promise<number>
}

/**
 * Lets stories tap faster than people can. The app takes a quick tap at the same spot for the second half of a double
 * tap, unless the shopper has typed something in between. So this script reports typing before each tap.
 */
function reportTypingBeforeTaps() {
  const report = () => 'isTappedTwice' in window || document.documentElement.dispatchEvent(new Event('input'))
  for (const type of ['pointerdown', 'mousedown', 'click']) window.addEventListener(type, report, true)
}

/**
 * Tells the app that the shopper wants to save data, so that it loads no pages in advance. These would take a third of
 * the work at each start.
 */
const switchOnDataSaver = () => Object.defineProperty((navigator as any).connection, 'saveData', { value: true })

/** Stores a login where `minCache` looks for it when the app starts. */
async function storeLogin(page: Page, login: Login, origin: string) {
  const localStorage = Object.entries(login).map(([name, data]) => ({ name, value: JSON.stringify({ data }) }))
  await page.context().setStorageState({ cookies: [], origins: [{ origin, localStorage }] })
}

/**
 * Returns "1" for stories in which the services send their alternative responses, such as without an optional field,
 * and "0" for all other stories. It is always the same half of the stories. The setting OTHER_ANSWERS (1 or 0) decides
 * for all stories instead.
 */
const alternativesHeaderFor = (testId: string) => String(parseInt(testId.at(-1)!, 16) % 2)

/** Prepares the browser of one phone for a story. The story fails if the app throws an error there. */
async function preparePhone(
  context: BrowserContext,
  story: Record<string, string>,
  savesData: boolean,
  use: () => unknown,
) {
  await context.setExtraHTTPHeaders(story)
  await context.addInitScript(removeNewFunctionsScript)
  await context.addInitScript(reportTypingBeforeTaps)
  if (savesData) await context.addInitScript(switchOnDataSaver)
  const errors: string[] = []
  context.on('weberror', (event) => errors.push(event.error().stack || event.error().message))
  await use()
  expect(errors, 'what the app has thrown').toEqual([])
}

/** Test in which each story has a shopper of its own, whom other stories don't disturb. */
export const test = base.extend<{
  sandbox: Sandbox
  /** Second phone, which another person in the story uses. */
  friend: Page
  hasAdvert: boolean
  savesData: boolean
  story: Record<string, string>
}>({
  /**
   * Whether the home page greets the shopper with an advert. Most stories do without, since the advert would take their
   * first taps.
   */
  hasAdvert: [false, { option: true }],
  savesData: [true, { option: true }],
  /**
   * Headers that tell the sandbox which story a request belongs to, and whether the services send their alternative
   * responses.
   */
  story: async ({ request, hasAdvert }, use, { testId }) => {
    const headers = {
      'x-story': randomUUID(),
      'x-other-answers': process.env.OTHER_ANSWERS ?? alternativesHeaderFor(testId),
    }
    const noAdvert = { path: '/search/ad/search', query: { space: '204' }, times: 1000, reply: { code: '0', data: {} } }
    if (!hasAdvert) await request.post('/sandbox/control/answers', { data: noAdvert, headers })
    await use(headers)
  },
  context: ({ context, story, savesData }, use) => preparePhone(context, story, savesData, () => use(context)),
  // Stops the story's changes of responses, since a changed response may still be on its way when the story ends.
  page: async ({ page }, use) => {
    await use(page)
    await page.unrouteAll({ behavior: 'ignoreErrors' })
  },
  friend: async ({ browser, story, savesData }, use) => {
    const context = await browser.newContext()
    await preparePhone(context, story, savesData, async () => use(await context.newPage()))
    await context.close()
  },
  sandbox: async ({ request, baseURL, story: headers }, use) => {
    const callSandbox = async (call: string, body?: object) => {
      const options = { method: body ? 'POST' : 'GET', data: body, headers }
      return (await (await request.fetch(`/sandbox/control/${call}`, options)).json()).data
    }
    await use({
      requests: (path) => callSandbox(`requests?path=${path}`),
      planResponse: (plan) => callSandbox('answers', plan),
      async logIn(page, member = {}) {
        const login: Login = await callSandbox('session', member)
        // Without the mobile number, the app is in the same state as after a login with another app's account. The
        // response to such a login contains only a masked number.
        if (headers['x-other-answers'] === '1') login.mobile = ''
        if (page.url() === 'about:blank') await storeLogin(page, login, baseURL!)
        else
          await page.evaluate((login) => {
            for (const [key, value] of Object.entries(login)) window.$utils.minCache.set(key as 'ut', value as string)
          }, login)
        await page.context().addCookies([{ name: 'ut', value: login.ut, url: baseURL! }])
        return login.ut
      },
      async codeFor(to) {
        const sentCodes = () => callSandbox(`codes?to=${to}`)
        await expect.poll(sentCodes).not.toEqual([])
        return (await sentCodes())[0].code
      },
      async press(section, id, ...buttons) {
        for (const button of buttons)
          await request.post(`/sandbox/${section}/${id}/${encodeURIComponent(button)}`, { maxRedirects: 0 })
      },
      now: () => callSandbox('clock'),
    })
  },
})

/**
 * Types a word that the keyboard may still change. All keyboards do this while pinyin is typed, and Android's also with
 * Latin words.
 */
export async function composeText(page: Page, text: string) {
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  return keyboard
}

/** Returns a mobile number that no other story uses. */
export const newMobileNumber = () => `137${randomInt(10_000_000, 100_000_000)}`

/** Opens a page on top of the current one, and waits until it accepts taps. Nobody can tap a new page sooner. */
export async function openPage(page: Page, name: PageName, params: object = {}) {
  await page.evaluate((target) => window.$utils.router.push(target), { name, params })
  await page.waitForTimeout(300)
}

export const openTab = (page: Page, name: PageName) => page.evaluate((name) => window.$utils.router.pushTab(name), name)

/**
 * Returns the element of the page with this name. If several pages have this name, the last element is that of the
 * upper page.
 */
export const pageNamed = (page: Page, name: PageName) => page.locator(`[data-page=${name}]`).last()

/** Returns the names of the open pages, from the lowest to the one on top. */
export const namesOfOpenPages = (page: Page): Promise<string[]> =>
  page.evaluate(() => window.$utils?.router.pages.map(({ record }) => record.name) ?? [])

export const topPageName = async (page: Page) => (await namesOfOpenPages(page)).at(-1)

export const topPageQuery = (page: Page): Promise<Record<string, unknown>> =>
  page.evaluate(() => window.$utils.router.currentRoute.query)

/** Opens an address, and waits until the app can open other pages. */
async function openUrl(page: Page, url: string) {
  await page.goto(url)
  await page.waitForFunction(() => window.$utils?.router.pages.length)
}
export const openHome = (page: Page) => openUrl(page, '/#/index')
/** Opens the app on a page that loads quickly, for stories that don't need the home page. */
export const openApp = (page: Page) => openUrl(page, '/#/about-us')

/** Logs in on the login page, as a shopper does. */
export async function logInByPassword(page: Page, mobile: string, password = 'Lumeno123') {
  const login = pageNamed(page, 'UserLogin')
  await login.getByPlaceholder('请输入手机号').fill(mobile)
  await login.getByPlaceholder('请输入密码').fill(password)
  await login.getByRole('checkbox').tap()
  await login.getByRole('button', { name: '登录', exact: true }).tap()
}

export async function logInByCode(page: Page, sandbox: Sandbox, mobile: string) {
  await page.getByRole('button', { name: '验证码登录' }).tap()
  await page.getByPlaceholder('请输入您的手机号').fill(mobile)
  await page.getByRole('checkbox').tap()
  await page.getByRole('button', { name: '获取验证码' }).tap()
  await page.getByLabel('6位验证码').fill(await sandbox.codeFor(mobile))
  await pageNamed(page, 'UserLogin').waitFor({ state: 'detached' })
}

/** Ends the login as the server would do it, and sends a request by which the app notices this. */
export const expireLogin = (page: Page) =>
  page.evaluate(async () => {
    const { minCache, minRequest } = window.$utils
    minCache.set('ut', `ended ${Date.now()}`)
    await minRequest.get('/crm-web/frontapi/member/info/get').catch(() => {})
  })

/** Ends the login, and logs a member in on the login page that opens. */
export async function expireAndRenewLogin(page: Page, mobile: string) {
  await expireLogin(page)
  await logInByPassword(page, mobile)
  await pageNamed(page, 'UserLogin').waitFor({ state: 'detached' })
}

export const setProductBlocks = (sandbox: Sandbox, ...blocks: string[]) => {
  const moduleList = blocks.map((templateCode, id) => ({ id, templateCode, templateVariable: {} }))
  const path = '/api/frontapi/cms/page/release/get'
  return sandbox.planResponse({ path, query: { type: '24' }, times: 9, reply: { code: '0', data: { moduleList } } })
}

/**
 * Records all toasts from now on, since a toast may be gone before a busy machine looks. Returns a function that
 * returns their texts.
 */
export async function recordToasts(page: Page): Promise<() => Promise<string>> {
  const recordedTexts = await page.locator('.kit-feedback [role=status]').evaluateHandle((status) => {
    const texts: string[] = []
    const changes = { childList: true, characterData: true, subtree: true }
    new MutationObserver(() => texts.push(status.textContent)).observe(status, changes)
    return texts
  })
  return async () => (await recordedTexts.jsonValue()).join()
}

/** Loses the response to the next request to this path. The request itself reaches the server. */
export const loseResponse = (page: Page, path: string | RegExp) =>
  page.route(new RegExp(path), async (route) => (await route.fetch(), await route.abort()), { times: 1 })

/** Makes the next request to this path fail before it reaches the server. */
export const loseRequest = (page: Page, path: string | RegExp) =>
  page.route(new RegExp(path), (route) => route.abort(), { times: 1 })

/**
 * Holds back requests to this path until the returned function is called. With `times`, holds back only this number of
 * requests.
 */
export async function holdRequests(page: Page, path: string | RegExp, times?: number): Promise<() => void> {
  let respond!: () => void
  const released = new Promise<void>((resolve) => (respond = resolve))
  await page.route(new RegExp(path), async (route) => (await released, await route.continue()), { times })
  return respond
}
/**
 * Holds back the next response from this path until the returned function is called. The response shows the server's
 * data as they were at the request.
 */
export async function holdResponse(page: Page, path: string | RegExp): Promise<() => Promise<unknown>> {
  let respond!: () => void
  const released = new Promise<void>((resolve) => (respond = resolve))
  const answerLate = async (route: Route) => {
    const response = await route.fetch()
    await released
    await route.fulfill({ response })
  }
  await page.route(new RegExp(path), answerLate, { times: 1 })
  return () => {
    const response = page.waitForResponse(new RegExp(path))
    respond()
    return response
  }
}

/**
 * Taps a button before the response that it needs has arrived, and checks that the button waits for this response,
 * which `respond` lets through. The page's clock is stopped meanwhile, since the button waits only a few seconds.
 */
export async function tapBeforeResponse(respond: () => void, target: Locator) {
  const { clock } = target.page()
  const waiting = target.and(target.page().locator('[aria-busy=true]'))
  await target.waitFor()
  await clock.install()
  await clock.pauseAt(Date.now() + 30_000)
  await target.tap()
  await waiting.waitFor()
  respond()
  await waiting.waitFor({ state: 'detached' })
  await clock.resume()
}

/**
 * Response of a service that is out of order. The app repeats lost requests by itself. It repeats most refused ones
 * only when the shopper tries again, or when another request of the page succeeds.
 */
export const failedResponse = { code: '1' }

/** Sends any request. Its response shows the app that the network is back. */
export const sendAnyRequest = (page: Page) =>
  page.evaluate(() => window.$utils.minRequest.get('/membra-web/public/fieldkey/get'))

/**
 * Headers for requests that the story sends without the app. They always get the usual responses, since only the app
 * has to handle others (`alternatives` in `sandbox/services/`).
 */
const headers = { 'x-other-answers': '0' }
/** Sends a GET request with the login of `page`, without the app, and returns the response's data. */
export const getFromServer = async (page: Page, path: string, params: Record<string, string | number> = {}) =>
  (await (await page.request.get(path, { params, headers })).json()).data
/** Sends a POST request in the same way as `getFromServer`, such as to put goods into the cart. */
export const postToServer = async (page: Page, path: string, data: object) =>
  (await (await page.request.post(path, { data, headers })).json()).data

/**
 * Stops the page's clock, for content that is shown only for some seconds. Time then passes only in the story's steps,
 * until `page.clock.resume()`.
 */
export async function stopClock(page: Page) {
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 60_000)
  let passed = 0
  const step = () => page.clock.runFor(10).then(() => (passed += 10))
  const stepUntilSeen = (target: Locator) =>
    expect.poll(() => step().then(() => target.isVisible()), { intervals: [100] }).toBe(true)
  return {
    /** Returns the time in ms that has passed in the story's steps. */
    passed: () => passed,
    stepUntilSeen,
    async tapWhenSeen(target: Locator) {
      await stepUntilSeen(target)
      await step() // needed since Vue ignores an event in the same millisecond in which its listener was added
      await target.tap()
    },
  }
}

type Point = [x: number, y: number]
/** Drags a finger over the screen. The touches have fixed times, so that the speed doesn't depend on the machine. */
export async function drag(page: Page, [x, y]: Point, [toX, toY]: Point) {
  const finger = await page.context().newCDPSession(page)
  const start = Date.now() / 1000
  for (let step = 0; step <= 6; step++) {
    const touchPoints = [{ x: x + ((toX - x) * step) / 6, y: y + ((toY - y) * step) / 6 }]
    const type = step ? 'touchMove' : 'touchStart'
    await finger.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: start + step * 0.03 })
  }
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp: start + 0.2 })
  await finger.detach()
}

/**
 * Taps twice at one spot: in the middle of `target`, or at another share of its width. The taps have fixed times.
 * Otherwise, they would be two single taps on a busy machine.
 */
export async function doubleTap(page: Page, target: Locator, share = 0.5) {
  const { x, y, width, height } = (await target.boundingBox())!
  await page.evaluate(() => Object.assign(window, { isTappedTwice: true }))
  const finger = await page.context().newCDPSession(page)
  const start = Date.now() / 1000
  for (const time of [start, start + 0.2]) {
    const touchPoints = [{ x: x + width * share, y: y + height / 2 }]
    await Promise.all([
      finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp: time }),
      finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp: time + 0.05 }),
      page.waitForTimeout(150),
    ])
  }
  await finger.detach()
  await page.evaluate(() => Reflect.deleteProperty(window, 'isTappedTwice'))
}
