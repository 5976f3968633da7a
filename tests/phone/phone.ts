import { existsSync, readFileSync } from 'node:fs'
import { linkSchemes } from '../../scripts/link-schemes.mjs'
import { expect, test as shopper } from '../shopper'
import { createNativeSide, type NativeResponse, type Call } from './native-side'
import { readPlugins, type Platform } from './native-sources'
import { announcePlugins, connectToPhone } from './page-side'
import { createWebRequests } from './web-requests'

export { expect }

/** Address at which the simulated phones open the app. A real iPhone uses `capacitor://localhost` instead. */
const origin = 'https://localhost'
const bridge = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js', 'utf8')

/**
 * Errors that the tests ignore: a plugin is missing that needs the retailer's own app ids. The app works without these
 * plugins.
 */
const retailerPluginErrors = /^"(OutsideApps|CarrierLogin)/

interface Phone {
  /** Opens the app. If it is already open, it is closed first. */
  start(): Promise<void>
  /**
   * Opens the home page, for stories that begin in the shop. The privacy terms are already accepted, and the greeting
   * of the first launch is skipped.
   */
  openShop(): Promise<void>
  /** Responses to the app's calls, by "Plugin.method". A story can replace them. */
  responses: Record<string, NativeResponse>
  /**
   * Returns the calls that the app has sent to the phone. With a name, such as "Media.savePhoto", returns only the
   * options of the calls with this name.
   */
  calls(name?: string): any[]
  /**
   * Permissions that the phone's owner refuses, by their Android names. They are granted when the app opens the phone's
   * settings.
   */
  refused: Set<string>
  /** Second storage of the phone, with a copy of all data that the app stores. */
  preferences: Map<string, string>
  /** Returns the cookies that the phone keeps for its own requests, as "name=value". */
  cookies(): string[]
  /** Sends an event to the app, such as a press of the back key. */
  sendEvent(plugin: string, event: string, data?: object): Promise<void>
  /** Opens a link that leads to the app, as another app does. */
  openLink(url: string): Promise<void>
  /**
   * Runs an action by which our app opens another one, which then covers ours. Returns the link that the other app
   * gets.
   */
  openOtherApp(action: () => Promise<unknown>): Promise<string>
}

/**
 * Runs the built app on a simulated phone. Capacitor's bridge is the real one, while the phone's native side is
 * replaced.
 */
export const test = shopper.extend<{ platform: Platform; phone: Phone }>({
  platform: ['android', { option: true }],
  savesData: false,
  ignoreHTTPSErrors: true,
  phone: async ({ context, page, platform, baseURL, story }, use) => {
    const plugins = readPlugins(platform)
    const web = createWebRequests(platform, Number(new URL(baseURL!).port), story)
    const { responses, preferences, refused, grantRefusedPermissions, faults, respondToCall } = createNativeSide(
      platform,
      plugins,
      web,
    )
    const calls: { name: string; options: any }[] = []

    page.on('console', (message) => message.type() === 'error' && faults.push(message.text()))
    page.on('pageerror', ({ message }) => faults.push(message))
    await context.exposeFunction('noteFault', (text: string) => retailerPluginErrors.test(text) || faults.push(text))
    await context.exposeFunction('askPhone', (call: Call) => {
      calls.push({ name: `${call.pluginId}.${call.methodName}`, options: call.options })
      return respondToCall(call)
    })
    await context.addInitScript(`if (location.origin === '${origin}' && window === top) {
      (${connectToPhone})('${platform}')
      ${bridge}
      ;(${announcePlugins})(${JSON.stringify(plugins)})
    }`)
    await context.route(`${origin}/**`, (route) => {
      const file = `dist-phone${new URL(route.request().url()).pathname.replace(/\/$/, '/index.html')}`
      return existsSync(file) ? route.fulfill({ path: file }) : route.fulfill({ status: 404 })
    })

    async function openUrl(address: string) {
      await page.goto('about:blank')
      await page.goto(address)
    }

    const sendEvent = async (plugin: string, event: string, data = {}) =>
      void (await page.waitForFunction(
        (eventArguments) => (window as any).tellApp(...eventArguments),
        [plugin, event, data],
      ))

    const setVisibility = (isShown: boolean) =>
      page.evaluate(
        (value) => {
          Object.defineProperty(document, 'visibilityState', { value, configurable: true })
          document.dispatchEvent(new Event('visibilitychange'))
        },
        isShown ? 'visible' : 'hidden',
      )

    responses['NativeSettings.open'] = () => {
      grantRefusedPermissions()
      void setVisibility(false).then(() => setVisibility(true))
    }

    await use({
      start: () => openUrl(origin),
      async openShop() {
        await openUrl(`${origin}/#/index`)
        if (platform === 'android') await page.getByRole('button', { name: '同意并继续' }).tap()
        await page.locator('.plat-index').waitFor()
      },
      responses,
      calls: (name) => (name ? calls.filter((call) => call.name === name).map(({ options }) => options) : calls),
      refused,
      preferences,
      cookies: web.cookies,
      sendEvent,
      async openLink(url) {
        const scheme = url.split(':')[0]
        if (!linkSchemes[platform].includes(scheme)) faults.push(`No app opens ${scheme}://`)
        await sendEvent('App', 'appUrlOpen', { url })
        await setVisibility(true)
      },
      async openOtherApp(action) {
        const [link] = await Promise.all([
          page.waitForRequest((request) => !/^(https?|data|blob):/.test(request.url())),
          action(),
        ])
        await setVisibility(false)
        return link.url()
      },
    })
    expect(faults, 'what the phone refuses, and errors of the page').toEqual([])
  },
})

/**
 * Runs the stories on Android and on an iPhone. If each phone were a Playwright project of its own, every browser would
 * start twice.
 */
export function onBothPhones(defineStories: () => void) {
  for (const platform of ['android', 'ios'] as const) {
    test.describe(platform, () => {
      test.use({ platform })
      defineStories()
    })
  }
}
