import { Capacitor } from './shell'

interface NetworkChange {
  isConnected: boolean
  /** "wifi", "4g", "none" … */
  networkType: string
}

/** What a browser tells beside `navigator.onLine`; iPhones have nothing of it. */
interface Connection extends EventTarget {
  type?: string
  effectiveType?: string
  saveData?: boolean
}
const connection = () => (navigator as { connection?: Connection }).connection

/** The phone's owner pays for what is fetched, and wants little of it. */
export const savesData = (): boolean => !!connection()?.saveData

export const isOffline = () => navigator.onLine === false

function browserNetwork(): string {
  if (isOffline()) return 'none'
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
const tellReturn = () => [...waiting].forEach((handler) => handler())

/** When something last got no answer, unless the network is known to be back. */
let lostAt: number | undefined
/** One service may stay away while others answer: it is asked for ever less often. */
let rest = 0
let restsUntil = -Infinity

/** Phones learn late that nothing gets through, and some never do: the request client sees it first. */
export function noteLoss(): void {
  lostAt = performance.now()
}
export const hasLostSince = (time: number): boolean => lostAt !== undefined && lostAt >= time

/** Whatever was asked before the loss says nothing of the network since. */
export function noteAnswer(askedAt: number): void {
  const now = performance.now()
  if (lostAt === undefined || askedAt < lostAt || now < restsUntil) return
  lostAt = undefined
  rest = now - restsUntil > 60_000 ? 1000 : Math.min(2 * rest, 60_000)
  restsUntil = now + rest
  tellReturn()
}

/** The phone says that it is connected. That may be moments before anything gets through. */
export async function heedReturn(): Promise<void> {
  for (let pause = 1000; pause < 20_000; pause *= 2) {
    tellReturn()
    await new Promise((resolve) => setTimeout(resolve, pause))
    if (lostAt === undefined) return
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

/** A part of the app that nobody waits for. What the network has lost is fetched when it is back. */
export async function fetchPart<Part>(load: () => Promise<Part>): Promise<Part> {
  for (;;) {
    try {
      return await load()
    } catch {
      await pauseUntilReturn(60_000)
    }
  }
}
