import { existsSync, readFileSync } from 'node:fs'
import { linkSchemes } from '../../scripts/link-schemes.mjs'
import { expect, test as shopper } from '../shopper'
import { createNativeHalf, type Answer, type Call } from './native-half'
import { readPlugins, type Platform } from './native-sources'
import { announce, openWay } from './page-side'
import { createWebRequests } from './web-requests'

export { expect }

/** Where a phone shows the app. */
const origin = 'https://localhost'
const bridge = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js', 'utf8')

/** Parts that only the retailer can bring along. The app does without them. */
const retailersParts = /^"(OutsideApps|CarrierLogin)/

interface Phone {
  /** Opens the app, or opens it anew. */
  start(): Promise<void>
  /** For stories that begin in the shop: the terms are accepted, and the greeting is over. */
  openShop(): Promise<void>
  /** By "Plugin.method". A story sets another one where its phone has its own way. */
  answers: Record<string, Answer>
  /** What the app has asked the phone for, with the options of each call. */
  calls(name?: string): any[]
  /** What the owner refuses, as Android names it, until the app leads them to the phone's settings. */
  refused: Set<string>
  /** The second copy of what the app keeps. */
  preferences: Map<string, string>
  /** Those of the phone's own requests, as "name=value". */
  cookies(): string[]
  /** As when the back key was pressed. */
  tell(plugin: string, event: string, data?: object): Promise<void>
  /** Opens a link from another app. */
  openLink(url: string): Promise<void>
  /** Does what makes the app open another one. That one has the phone then, and this link from ours. */
  leave(action: () => Promise<unknown>): Promise<string>
}

/** The built app in a phone: within the real bridge, with the phone's half of it played here. */
export const test = shopper.extend<{ platform: Platform; phone: Phone }>({
  platform: ['android', { option: true }],
  savesData: false,
  ignoreHTTPSErrors: true,
  phone: async ({ context, page, platform, baseURL, story }, use) => {
    const plugins = readPlugins(platform)
    const web = createWebRequests(platform, Number(new URL(baseURL!).port), story)
    const { answers, preferences, refused, allowAll, faults, reply } = createNativeHalf(platform, plugins, web)
    const calls: { name: string; options: any }[] = []

    page.on('console', (message) => message.type() === 'error' && faults.push(message.text()))
    page.on('pageerror', ({ message }) => faults.push(message))
    await context.exposeFunction('noteFault', (text: string) => retailersParts.test(text) || faults.push(text))
    await context.exposeFunction('askPhone', (call: Call) => {
      calls.push({ name: `${call.pluginId}.${call.methodName}`, options: call.options })
      return reply(call)
    })
    await context.addInitScript(`if (location.origin === '${origin}' && window === top) {
      (${openWay})('${platform}')
      ${bridge}
      ;(${announce})(${JSON.stringify(plugins)})
    }`)
    await context.route(`${origin}/**`, (route) => {
      const file = `dist-phone${new URL(route.request().url()).pathname.replace(/\/$/, '/index.html')}`
      return existsSync(file) ? route.fulfill({ path: file }) : route.fulfill({ status: 404 })
    })

    async function open(address: string) {
      await page.goto('about:blank')
      await page.goto(address)
    }

    const tell = async (plugin: string, event: string, data = {}) =>
      void (await page.waitForFunction((told) => (window as any).tellApp(...told), [plugin, event, data]))

    const show = (isShown: boolean) =>
      page.evaluate(
        (value) => {
          Object.defineProperty(document, 'visibilityState', { value, configurable: true })
          document.dispatchEvent(new Event('visibilitychange'))
        },
        isShown ? 'visible' : 'hidden',
      )

    answers['NativeSettings.open'] = () => {
      allowAll()
      void show(false).then(() => show(true))
    }

    await use({
      start: () => open(origin),
      async openShop() {
        await open(`${origin}/#/index`)
        if (platform === 'android') await page.getByRole('button', { name: '同意并继续' }).tap()
        await page.locator('.plat-index').waitFor()
      },
      answers,
      calls: (name) => (name ? calls.filter((call) => call.name === name).map(({ options }) => options) : calls),
      refused,
      preferences,
      cookies: web.cookies,
      tell,
      async openLink(url) {
        const scheme = url.split(':')[0]
        if (!linkSchemes[platform].includes(scheme)) faults.push(`No app opens ${scheme}://`)
        await tell('App', 'appUrlOpen', { url })
        await show(true)
      },
      async leave(action) {
        const [link] = await Promise.all([
          page.waitForRequest((request) => !/^(https?|data|blob):/.test(request.url())),
          action(),
        ])
        await show(false)
        return link.url()
      },
    })
    expect(faults, 'what the phone refuses, and errors of the page').toEqual([])
  },
})

/** Their stories are told on Android and on an iPhone. Projects of their own would start every browser anew. */
export function onBothPhones(tellStories: () => void) {
  for (const platform of ['android', 'ios'] as const) {
    test.describe(platform, () => {
      test.use({ platform })
      tellStories()
    })
  }
}
