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
