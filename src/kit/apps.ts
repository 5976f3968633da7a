// Opens other apps, such as Alipay for a payment, and notices when the shopper returns from them.
import { Capacitor } from '@capacitor/core'
import { createChannel } from './channel'
import { showAppDialog, showToast, type AppDialogOptions } from './feedback'
import { OutsideApps, type MiniProgram } from './outside-apps'

/** Way in which the shopper has returned to the app, with the data that the other app has sent. */
export interface AppReturn {
  /** "1038" if the shopper returns from a mini-program in WeChat, otherwise empty. */
  scene: string
  referrerInfo?: { appId: string; extraData?: { code?: string } }
  /**
   * Link by which another app has opened ours. The scheme at its beginning, such as "varnel://", is cut off. Empty if
   * there was no link.
   */
  arguments: string
}

const returnEvents = createChannel<{ shown: AppReturn }>()
let isListening = false

/**
 * Calls `handler` when another app opens ours by a link, or when a mini-program closes. In a browser, `handler` is
 * called when the simulated payment page closes. Returns a function that ends these calls.
 */
export function onReturnFromOtherApp(handler: (shown: AppReturn) => void): () => void {
  if (Capacitor.isNativePlatform() && !isListening) void listenForReturns()
  return returnEvents.on('shown', handler)
}

async function listenForReturns() {
  isListening = true
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) =>
    returnEvents.emit('shown', { scene: '', arguments: url.replace(/^[^:]+:\/\//, '') }),
  )
  if (Capacitor.isPluginAvailable('OutsideApps')) {
    await OutsideApps.addListener('miniProgramClosed', (referrerInfo) =>
      returnEvents.emit('shown', { scene: '1038', referrerInfo, arguments: '' }),
    )
  }
}

/** Whether the app runs as a web page that can open the installed app. Pages inside WeChat can't. */
export const canOpenInstalledApp = (): boolean =>
  !Capacitor.isNativePlatform() && !/MicroMessenger/i.test(navigator.userAgent)

/**
 * Opens another app by its link, such as "alipays://…", and returns whether it has opened. In a browser, a simulated
 * payment page opens in place of Alipay, and links to other apps have no effect.
 */
export async function openOtherApp(url: string): Promise<boolean> {
  if (Capacitor.isNativePlatform()) return openLinkInOtherApp(url)
  if (!/^alipays?:/.test(url)) return false
  const order = new URLSearchParams(new URL(url).searchParams.get('query') ?? '').get('payinfo')
  void simulateCashier('支付宝', JSON.parse(order ?? '{}')).then((code) =>
    returnEvents.emit('shown', { scene: '', arguments: code && `code=${code}&errmsg=` }),
  )
  return true
}

/**
 * Opens a link, and returns whether another app has opened for it. Phones don't report that, but pause our app when
 * another app covers it, or when they ask the shopper whether to open the other app. If our app isn't paused within 2
 * seconds, no other app has opened.
 */
async function openLinkInOtherApp(url: string): Promise<boolean> {
  const { App } = await import('@capacitor/app')
  return new Promise((resolve) => {
    const listeners = [
      App.addListener('pause', () => finish(true)),
      App.addListener('appStateChange', ({ isActive }) => isActive || finish(true)),
    ]
    const timer = setTimeout(finish, 2000, false)
    function finish(hasLeft: boolean) {
      clearTimeout(timer)
      for (const listener of listeners) void listener.then(({ remove }) => remove())
      resolve(hasLeft)
    }
    location.href = url
  })
}

/**
 * Opens a link in the phone's own app for such links, such as a phone number in the dialler. Shows the message
 * `missingAppMessage` if there is no such app. A browser can't tell whether there is an app, so the shopper first has
 * to confirm `question`.
 */
export async function openInSystemApp(
  url: string,
  missingAppMessage: string,
  question: AppDialogOptions,
): Promise<void> {
  if (!Capacitor.isNativePlatform()) {
    if (await showAppDialog(question)) location.href = url
  } else if (!(await openLinkInOtherApp(url))) showToast({ title: missingAppMessage })
}

/**
 * Opens a mini-program in WeChat, and returns whether that worked. In a browser, a simulated payment page opens
 * instead.
 */
export async function launchMiniProgram(program: MiniProgram): Promise<boolean> {
  if (Capacitor.isNativePlatform()) {
    return OutsideApps.openMiniProgram(program).then(
      () => true,
      () => false,
    )
  }
  const order = Object.fromEntries(new URLSearchParams(program.path.split('?').slice(1).join('?')))
  void simulateCashier('微信支付', order).then((code) =>
    returnEvents.emit('shown', {
      scene: '1038',
      referrerInfo: { appId: program.id, extraData: code ? { code } : undefined },
      arguments: '',
    }),
  )
  return true
}

async function simulateCashier(name: string, order: Record<string, string>): Promise<string> {
  const { openSimulatedCashier } = await import('./simulated-cashier')
  return openSimulatedCashier(name, order)
}

/**
 * Opens a web address in the browser. Ignores any other link, since some, such as "javascript:…", could run code in our
 * own page.
 */
export function openInBrowser(url: string): void {
  if (/^https?:/i.test(url)) window.open(url, '_blank', 'noopener')
}
