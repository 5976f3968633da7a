import { randomInt, randomUUID } from 'node:crypto'
import { expect, test as base, type BrowserContext, type Locator, type Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import type { LoggedRequest, PlannedAnswer } from '../sandbox/control'
import { olderPhone } from './older-phone'

export { expect }

interface Login {
  ut: string
  memberId: number
  mobile?: string
}

export interface Sandbox {
  /** What the story's own app has asked for under a path. */
  requests(path: string): Promise<LoggedRequest[]>
  /** What the next answers to the story's own app shall be. */
  answer(plan: PlannedAnswer): Promise<void>
  /**
   * A new member, or the one with this number, as the login page leaves the app. Said before the app opens, it starts with
   * them. `page.request` asks for them from now on. Answers with the login token.
   */
  logIn(
    page: Page,
    member?: { mobile?: string; hasAddresses?: boolean; makerStatus?: number; eggs?: number },
  ): Promise<string>
  /** The latest verification code that a mobile number or an e-mail address got, once it has one. */
  codeFor(to: string): Promise<string>
  /** Buttons of the operator's page, one after the other, such as `press('orders', orderCode, '付款', '发货')`. */
  press(section: string, id: unknown, ...buttons: string[]): Promise<void>
  /** The shop's time, which needn't be the machine's. */
  now(): Promise<number>
}

/**
 * Stories tap as soon as they can, and the app takes what comes to the same spot sooner than an eye can follow for the
 * rest of a double tap. Typing tells it that the shopper has seen the new page.
 */
const lookBeforeTaps = () =>
  window.addEventListener(
    'pointerdown',
    () => 'isTappedTwice' in window || document.documentElement.dispatchEvent(new Event('input')),
    true,
  )

/** The pages that are fetched ahead would take a third of each start's work. */
const saveData = () => Object.defineProperty((navigator as any).connection, 'saveData', { value: true })

/** Where `minCache` looks for it when the app starts. */
async function keepLogin(page: Page, login: Login, origin: string) {
  const localStorage = Object.entries(login).map(([name, data]) => ({ name, value: JSON.stringify({ data }) }))
  await page.context().setStorageState({ cookies: [], origins: [{ origin, localStorage }] })
}

/** Every second story hears the services' `otherAnswers`, always the same ones; OTHER_ANSWERS=1 or 0 decides it for all. */
const half = (testId: string) => String(parseInt(testId.at(-1)!, 16) % 2)

/** A phone's part in a story, which fails by what the app throws there. */
async function play(context: BrowserContext, story: Record<string, string>, savesData: boolean, use: () => unknown) {
  await context.setExtraHTTPHeaders(story)
  await context.addInitScript(olderPhone)
  await context.addInitScript(lookBeforeTaps)
  if (savesData) await context.addInitScript(saveData)
  const errors: string[] = []
  context.on('weberror', (event) => errors.push(event.error().stack || event.error().message))
  await use()
  expect(errors, 'what the app has thrown').toEqual([])
}

/** Each story is a shopper of its own, whom the others don't disturb. */
export const test = base.extend<{
  sandbox: Sandbox
  /** A second phone, for whom the shopper deals with. */
  friend: Page
  hasAdvert: boolean
  savesData: boolean
  story: Record<string, string>
}>({
  /** The advert that greets a shopper on the home page would take the first taps of every story. */
  hasAdvert: [false, { option: true }],
  savesData: [true, { option: true }],
  /** The headers by which the sandbox knows whose requests these are, and how it shall answer. */
  story: async ({ request, hasAdvert }, use, { testId }) => {
    const headers = { 'x-story': randomUUID(), 'x-other-answers': process.env.OTHER_ANSWERS ?? half(testId) }
    const noAdvert = { path: '/search/ad/search', query: { space: '204' }, times: 1000, reply: { code: '0', data: {} } }
    if (!hasAdvert) await request.post('/sandbox/control/answers', { data: noAdvert, headers })
    await use(headers)
  },
  context: ({ context, story, savesData }, use) => play(context, story, savesData, () => use(context)),
  // An answer that a story changes may still be on its way when it ends.
  page: async ({ page }, use) => {
    await use(page)
    await page.unrouteAll({ behavior: 'ignoreErrors' })
  },
  friend: async ({ browser, story, savesData }, use) => {
    const context = await browser.newContext()
    await play(context, story, savesData, async () => use(await context.newPage()))
    await context.close()
  },
  sandbox: async ({ request, baseURL, story: headers }, use) => {
    const ask = async (call: string, body?: object) => {
      const options = { method: body ? 'POST' : 'GET', data: body, headers }
      return (await (await request.fetch(`/sandbox/control/${call}`, options)).json()).data
    }
    await use({
      requests: (path) => ask(`requests?path=${path}`),
      answer: (plan) => ask('answers', plan),
      async logIn(page, member = {}) {
        const login: Login = await ask('session', member)
        if (headers['x-other-answers'] === '1') login.mobile = '' // as after an outside login, where the number comes masked
        if (page.url() === 'about:blank') await keepLogin(page, login, baseURL!)
        else
          await page.evaluate((login) => {
            for (const [key, value] of Object.entries(login)) window.$utils.minCache.set(key as 'ut', value as string)
          }, login)
        await page.context().addCookies([{ name: 'ut', value: login.ut, url: baseURL! }])
        return login.ut
      },
      async codeFor(to) {
        const sent = () => ask(`codes?to=${to}`)
        await expect.poll(sent).not.toEqual([])
        return (await sent())[0].code
      },
      async press(section, id, ...buttons) {
        for (const button of buttons)
          await request.post(`/sandbox/${section}/${id}/${encodeURIComponent(button)}`, { maxRedirects: 0 })
      },
      now: () => ask('clock'),
    })
  },
})

/** Writes a word that the keyboard may still change, as all keyboards do with pinyin and Android's with Latin words. */
export async function compose(page: Page, text: string) {
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  return keyboard
}

/** No other story knows the account. */
export const newNumber = () => `137${randomInt(10_000_000, 100_000_000)}`

/** Opens a page from where the shopper is. */
export const openPage = (page: Page, name: PageName, params: object = {}) =>
  page.evaluate((target) => window.$utils.router.push(target), { name, params })

export const openTab = (page: Page, name: PageName) => page.evaluate((name) => window.$utils.router.pushTab(name), name)

/** The part of the app that draws the page on top with this name. */
export const pageNamed = (page: Page, name: PageName) => page.locator(`[data-page=${name}]`).last()

/** The pages that lie over each other, from the lowest to the one on top. */
export const pagesOf = (page: Page): Promise<string[]> =>
  page.evaluate(() => window.$utils?.router.pages.map(({ record }) => record.name) ?? [])

export const topPage = async (page: Page) => (await pagesOf(page)).at(-1)

/** What the page on top was opened with. */
export const queryOf = (page: Page): Promise<Record<string, unknown>> =>
  page.evaluate(() => window.$utils.router.currentRoute.query)

/** Until the app can be told what to open. */
async function start(page: Page, address: string) {
  await page.goto(address)
  await page.waitForFunction(() => window.$utils?.router.pages.length)
}
export const openHome = (page: Page) => start(page, '/#/index')
/** On a page that costs little, for stories to which the home page means nothing. */
export const openApp = (page: Page) => start(page, '/#/about-us')

/** On the login page, as the shopper does. */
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

/** The server ends the login, which the app hears with its next answer. */
export const endLogin = (page: Page) =>
  page.evaluate(async () => {
    const { minCache, minRequest } = window.$utils
    minCache.set('ut', `ended ${Date.now()}`)
    await minRequest.get('/crm-web/frontapi/member/info/get').catch(() => {})
  })

/** The server ends the login, and somebody logs in on the page that opens. */
export async function renewLogin(page: Page, mobile: string) {
  await endLogin(page)
  await logInByPassword(page, mobile)
  await pageNamed(page, 'UserLogin').waitFor({ state: 'detached' })
}

/** The retailer has laid out the product page with these blocks alone. */
export const layOutProduct = (sandbox: Sandbox, ...blocks: string[]) => {
  const moduleList = blocks.map((templateCode, id) => ({ id, templateCode, templateVariable: {} }))
  const path = '/api/frontapi/cms/page/release/get'
  return sandbox.answer({ path, query: { type: '24' }, times: 9, reply: { code: '0', data: { moduleList } } })
}

/** A toast may be gone before a busy machine looks. Answers with a function that gives all that was told from now on. */
export async function noteToasts(page: Page): Promise<() => Promise<string>> {
  const told = await page.locator('.kit-feedback [role=status]').evaluateHandle((status) => {
    const told: string[] = []
    const changes = { childList: true, characterData: true, subtree: true }
    new MutationObserver(() => told.push(status.textContent)).observe(status, changes)
    return told
  })
  return async () => (await told.jsonValue()).join()
}

/** The server does what is asked next under this path, and the app never hears of it. */
export const loseAnswer = (page: Page, path: string | RegExp) =>
  page.route(new RegExp(path), async (route) => (await route.fetch(), await route.abort()), { times: 1 })

/** What is asked next under this path never gets to the server. */
export const loseRequest = (page: Page, path: string | RegExp) =>
  page.route(new RegExp(path), (route) => route.abort(), { times: 1 })

/** What is asked under this path is answered only once the story lets it be: by what this answers with. */
export async function holdAnswers(page: Page, path: string | RegExp): Promise<() => void> {
  let answer!: () => void
  const isTime = new Promise<void>((resolve) => (answer = resolve))
  await page.route(new RegExp(path), async (route) => (await isTime, await route.continue()))
  return answer
}
/**
 * Before the answer that it needs: the button itself shows that it waits, and goes on by itself. It waits for seconds
 * only, which a busy machine would use up.
 */
export async function tapBefore(answer: () => void, target: Locator) {
  const { clock } = target.page()
  const waiting = target.and(target.page().locator('[aria-busy=true]'))
  await target.waitFor()
  await clock.install()
  await clock.pauseAt(Date.now() + 30_000)
  await target.tap()
  await waiting.waitFor()
  answer()
  await waiting.waitFor({ state: 'detached' })
  await clock.resume()
}

/** A service's answer when it is out of order. What the network has lost comes back by itself; this waits for another try. */
export const broken = { code: '1' }

/** Its answer tells the app that the network is back. */
export const askAnything = (page: Page) =>
  page.evaluate(() => window.$utils.minRequest.get('/membra-web/public/fieldkey/get'))

/** What a service answers to whoever is logged in here, past the app, which alone has to put up with `otherAnswers`. */
const headers = { 'x-other-answers': '0' }
export const ask = async (page: Page, path: string, params: Record<string, string | number> = {}) =>
  (await (await page.request.get(path, { params, headers })).json()).data
export const tell = async (page: Page, path: string, data: object) =>
  (await (await page.request.post(path, { data, headers })).json()).data

/** For what shows for seconds only. Time passes in the story's steps alone until `page.clock.resume()`. */
export async function stopTime(page: Page) {
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 60_000)
  let passed = 0
  const step = () => page.clock.runFor(10).then(() => (passed += 10))
  const stepUntilSeen = (target: Locator) =>
    expect.poll(() => step().then(() => target.isVisible()), { intervals: [100] }).toBe(true)
  return {
    /** In ms. */
    passed: () => passed,
    stepUntilSeen,
    async tapWhenSeen(target: Locator) {
      await stepUntilSeen(target)
      await step() // Vue ignores an event of the very millisecond in which its listener was added
      await target.tap()
    },
  }
}

type Point = [x: number, y: number]
/** The touches carry their own times: how hard they fling doesn't depend on the machine. */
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

/** Two taps at one spot. They too carry their own times: a busy machine would make them two of their own. */
export async function doubleTap(page: Page, target: Locator) {
  const { x, y, width, height } = (await target.boundingBox())!
  await page.evaluate(() => Object.assign(window, { isTappedTwice: true }))
  const finger = await page.context().newCDPSession(page)
  const start = Date.now() / 1000
  for (const time of [start, start + 0.2]) {
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }]
    await Promise.all([
      finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp: time }),
      finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp: time + 0.05 }),
      page.waitForTimeout(150),
    ])
  }
  await finger.detach()
  await page.evaluate(() => Reflect.deleteProperty(window, 'isTappedTwice'))
}
