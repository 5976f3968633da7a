import { existsSync, readFileSync } from 'node:fs'
import { advertRequest, expect, test as shopper } from '../shopper'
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

export interface Phone {
  /** Opens the app, or opens it anew. */
  start(): Promise<void>
  /** For stories that begin in the shop: the terms are accepted, and the greeting is over. */
  openShop(): Promise<void>
  /** By "Plugin.method". A story sets another one where its phone has its own way. */
  answers: Record<string, Answer>
  /** What the app has asked the phone for, with the options of each call. */
  calls(name?: string): any[]
  /** Permissions that the owner refuses, by the plugins' names for them. */
  refused: Set<string>
  /** The second copy of what the app keeps. */
  preferences: Map<string, string>
  /** Those of the phone's own requests, as "name=value". */
  cookies(): string[]
  /** As when the back key was pressed, or a link tapped. */
  tell(plugin: string, event: string, data?: object): Promise<void>
}

/** The built app in a phone: within the real bridge, with the phone's half of it played here. */
export const test = shopper.extend<{ platform: Platform; phone: Phone }>({
  platform: ['android', { option: true }],
  phone: async ({ context, page, platform, baseURL, story, hasAdvert }, use) => {
    const plugins = readPlugins(platform)
    const web = createWebRequests(platform, Number(new URL(baseURL!).port), story)
    const { answers, preferences, refused, faults, reply } = createNativeHalf(platform, plugins, web)
    if (!hasAdvert)
      answers['CapacitorHttp.request'] = (options) =>
        advertRequest.test(options.url)
          ? { status: 200, headers: {}, data: { code: '0', data: {} } }
          : web.send(options)
    const calls: { name: string; options: any }[] = []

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
      async tell(plugin, event, data = {}) {
        await page.waitForFunction(([plugin, event, data]) => (window as any).tellApp(plugin, event, data), [
          plugin,
          event,
          data,
        ] as const)
      },
    })
    expect(faults, 'what this phone refuses').toEqual([])
  },
})
