import { Capacitor } from '@capacitor/core'
import { createChannel } from './channel'
import { showSystemModal, showToast, type SystemModalOptions } from './feedback'
import { OutsideApps, type MiniProgram } from './outside-apps'

/** What the shopper brings back from another app. */
export interface AppShown {
  /** "1038": back from a mini-program. */
  scene: string
  referrerInfo?: { appId: string; extraData?: { code?: string } }
  /** The text after our scheme when the other app opened us by a link. */
  arguments: string
}

const returns = createChannel<{ shown: AppShown }>()
let isListening = false

/** Returns what stops the listening. */
export function onAppShown(handler: (shown: AppShown) => void): () => void {
  if (Capacitor.isNativePlatform() && !isListening) void listenToPhone()
  return returns.on('shown', handler)
}

async function listenToPhone() {
  isListening = true
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) =>
    returns.emit('shown', { scene: '', arguments: url.replace(/^[^:]+:\/\//, '') }),
  )
  if (Capacitor.isPluginAvailable('OutsideApps')) {
    await OutsideApps.addListener('miniProgramClosed', (referrerInfo) =>
      returns.emit('shown', { scene: '1038', referrerInfo, arguments: '' }),
    )
  }
}

/** A web page, other than one within WeChat, can lead to the installed app. */
export const isBesideApp = (): boolean => !Capacitor.isNativePlatform() && !/MicroMessenger/i.test(navigator.userAgent)

/** Resolves with whether an app has opened. */
export async function openApp(url: string): Promise<boolean> {
  if (Capacitor.isNativePlatform()) return leaveFor(url)
  if (!/^alipays?:/.test(url)) return false
  const order = new URLSearchParams(new URL(url).searchParams.get('query') ?? '').get('payinfo')
  void visitCashier('支付宝', JSON.parse(order ?? '{}')).then((code) =>
    returns.emit('shown', { scene: '', arguments: code && `code=${code}&errmsg=` }),
  )
  return true
}

/**
 * The phone doesn't say whether anybody took the link, but then something comes over our app: the other one, or a question
 * whether it may open.
 */
async function leaveFor(url: string): Promise<boolean> {
  const { App } = await import('@capacitor/app')
  return new Promise((resolve) => {
    const listeners = [
      App.addListener('pause', () => end(true)),
      App.addListener('appStateChange', ({ isActive }) => isActive || end(true)),
    ]
    const timer = setTimeout(end, 2000, false)
    function end(hasLeft: boolean) {
      clearTimeout(timer)
      for (const listener of listeners) void listener.then(({ remove }) => remove())
      resolve(hasLeft)
    }
    location.href = url
  })
}

/** Hands a link to the phone's own app for it. A browser asks first, since it may have none. */
export async function openPhoneApp(url: string, absence: string, question: SystemModalOptions): Promise<void> {
  if (!Capacitor.isNativePlatform()) {
    if (await showSystemModal(question)) location.href = url
  } else if (!(await leaveFor(url))) showToast({ title: absence })
}

/** Resolves with whether WeChat has opened it. */
export async function launchMiniProgram(program: MiniProgram): Promise<boolean> {
  if (Capacitor.isNativePlatform()) {
    return OutsideApps.openMiniProgram(program).then(
      () => true,
      () => false,
    )
  }
  const order = Object.fromEntries(new URLSearchParams(program.path.split('?').slice(1).join('?')))
  void visitCashier('微信支付', order).then((code) =>
    returns.emit('shown', {
      scene: '1038',
      referrerInfo: { appId: program.id, extraData: code ? { code } : undefined },
      arguments: '',
    }),
  )
  return true
}

async function visitCashier(name: string, order: Record<string, string>): Promise<string> {
  const { openCashier } = await import('./cashier')
  return openCashier(name, order)
}

/** Web addresses only: others could run in our own page. */
export function openInBrowser(url: string): void {
  if (/^https?:/i.test(url)) window.open(url, '_blank', 'noopener')
}
