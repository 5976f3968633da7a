import { Capacitor } from './shell'

export interface NetworkChange {
  isConnected: boolean
  /** "wifi", "4g", "none" … */
  networkType: string
}

/** What a browser tells beside `navigator.onLine`; iPhones have nothing of it. */
interface Connection extends EventTarget {
  type?: string
  effectiveType?: string
}
const connection = () => (navigator as { connection?: Connection }).connection

function browserNetwork(): string {
  if (!navigator.onLine) return 'none'
  const { type, effectiveType } = connection() ?? {}
  return type === 'cellular' ? (effectiveType ?? '4g') : 'wifi'
}

/** Phones only say that it is a mobile network, not of which generation. */
const phoneNetwork = (type: string) => (type === 'cellular' ? (connection()?.effectiveType ?? '4g') : type)

export async function getNetworkType(): Promise<string> {
  if (!Capacitor.isNativePlatform()) return browserNetwork()
  const { Network } = await import('@capacitor/network')
  return phoneNetwork((await Network.getStatus()).connectionType)
}

/** Returns what stops the listening. */
export function onNetworkChange(handler: (change: NetworkChange) => void): () => void {
  if (Capacitor.isNativePlatform()) {
    const listening = import('@capacitor/network').then(({ Network }) =>
      Network.addListener('networkStatusChange', ({ connected, connectionType }) =>
        handler({ isConnected: connected, networkType: phoneNetwork(connectionType) }),
      ),
    )
    return () => void listening.then((listener) => listener.remove())
  }
  const tell = () => handler({ isConnected: navigator.onLine, networkType: browserNetwork() })
  window.addEventListener('online', tell)
  window.addEventListener('offline', tell)
  return () => {
    window.removeEventListener('online', tell)
    window.removeEventListener('offline', tell)
  }
}

const waiting = new Set<() => void>()
/** Something got no answer since the last one that came. */
let isCut = false

const tellReturn = () => [...waiting].forEach((handler) => handler())

/** What the request client sees. Phones learn late that nothing gets through, and some never do. */
export function noteAnswer(isThere: boolean): void {
  const isBack = isThere && isCut
  isCut = !isThere
  if (isBack) tellReturn()
}

/** The phone says that it is connected. That may be moments before anything gets through. */
export async function heedReturn(): Promise<void> {
  for (let pause = 1000; pause < 20_000; pause *= 2) {
    tellReturn()
    await new Promise((resolve) => setTimeout(resolve, pause))
    if (!isCut) return
  }
}

/** Hears when the network is back: by its own word, or by the first answer after one that got lost. */
export function onNetworkReturn(handler: () => void): () => void {
  waiting.add(handler)
  return () => void waiting.delete(handler)
}

/** After `most` ms, or when the network is back. */
export function pauseUntilReturn(most: number): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer)
      stopListening()
      resolve()
    }
    const timer = setTimeout(end, most)
    const stopListening = onNetworkReturn(end)
  })
}
