// Finds out whether the network is lost or back. Requests and pictures that have failed load again as soon as it is
// back. Phones report a lost network late, and its return too early. So the app also watches its own requests: see
// `rememberNetworkLoss` and `detectNetworkReturn`.
import { Capacitor } from './shell'

interface NetworkChange {
  isConnected: boolean
  /** Type of the network, such as "wifi", "4g" or "none". */
  networkType: string
}

/** Details about the network that some browsers offer besides `navigator.onLine`. iPhones offer none. */
interface Connection extends EventTarget {
  type?: string
  effectiveType?: string
  saveData?: boolean
}
const connectionDetails = () => (navigator as { connection?: Connection }).connection

/**
 * Whether the shopper has asked the phone to save data. The app then doesn't load the code of further pages in advance.
 */
export const isDataSaverOn = (): boolean => !!connectionDetails()?.saveData

export const isOffline = () => navigator.onLine === false

function browserNetworkType(): string {
  if (isOffline()) return 'none'
  const { type, effectiveType } = connectionDetails() ?? {}
  return type === 'cellular' ? (effectiveType ?? '4g') : 'wifi'
}

/** Returns the network's type. Phones only report "cellular", so a generation such as "4g" takes its place. */
const phoneNetworkType = (type: string) => (type === 'cellular' ? (connectionDetails()?.effectiveType ?? '4g') : type)

export async function getNetworkType(): Promise<string> {
  if (!Capacitor.isNativePlatform()) return browserNetworkType()
  const { Network } = await import('@capacitor/network')
  return phoneNetworkType((await Network.getStatus()).connectionType)
}

/** Calls `handler` when the network changes. Returns a function that ends these calls. */
export function onNetworkChange(handler: (change: NetworkChange) => void): () => void {
  if (Capacitor.isNativePlatform()) {
    const listening = import('@capacitor/network').then(({ Network }) =>
      Network.addListener('networkStatusChange', ({ connected, connectionType }) =>
        handler({ isConnected: connected, networkType: phoneNetworkType(connectionType) }),
      ),
    )
    return () => void listening.then((listener) => listener.remove())
  }
  const emitChange = () => handler({ isConnected: navigator.onLine, networkType: browserNetworkType() })
  window.addEventListener('online', emitChange)
  window.addEventListener('offline', emitChange)
  return () => {
    window.removeEventListener('online', emitChange)
    window.removeEventListener('offline', emitChange)
  }
}

const returnHandlers = new Set<() => void>()
const callReturnHandlers = () => [...returnHandlers].forEach((handler) => handler())

/**
 * Time of the latest loss of the network. `undefined` once `detectNetworkReturn` has reported that the network is back.
 */
let lostAt: number | undefined
/**
 * Pause in ms before `detectNetworkReturn` may report again. Doubles up to a minute, so that one failing service gets
 * fewer requests.
 */
let pauseLength = 0
/** Time at which `detectNetworkReturn` may report again. */
let pauseEnd = -Infinity

/**
 * Notes that a request has got no response, or that a picture or a part of the app has failed to load. Needed since
 * phones report a lost network late, and some never do.
 */
export function rememberNetworkLoss(): void {
  lostAt = performance.now()
}
export const wasNetworkLostSince = (time: number): boolean => lostAt !== undefined && lostAt >= time

/**
 * Called after each response. If the network was lost, reports that it is back. A response to a request that was sent
 * before the loss proves nothing, and is ignored.
 */
export function detectNetworkReturn(sentAt: number): void {
  const now = performance.now()
  if (lostAt === undefined || sentAt < lostAt || now < pauseEnd) return
  lostAt = undefined
  pauseLength = now - pauseEnd > 60_000 ? 1000 : Math.min(2 * pauseLength, 60_000)
  pauseEnd = now + pauseLength
  callReturnHandlers()
}

/**
 * Tells the whole app that the phone is connected again. Repeats this a few times within half a minute if requests
 * still get no response, since phones report the connection too early.
 */
export async function announceNetworkReturn(): Promise<void> {
  for (let pause = 1000; pause < 20_000; pause *= 2) {
    callReturnHandlers()
    await new Promise((resolve) => setTimeout(resolve, pause))
    if (lostAt === undefined) return
  }
}

/**
 * Calls `handler` when the phone reports that the network is back, or when requests get responses again. Returns a
 * function that ends these calls.
 */
export function onNetworkReturn(handler: () => void): () => void {
  returnHandlers.add(handler)
  return () => void returnHandlers.delete(handler)
}

/** Waits until the network is back, but no longer than `longest` ms. */
export function waitForNetworkReturn(longest: number): Promise<void> {
  return new Promise((resolve) => {
    const finish = () => {
      clearTimeout(timer)
      stopListening()
      resolve()
    }
    const timer = setTimeout(finish, longest)
    const stopListening = onNetworkReturn(finish)
  })
}

/**
 * Loads a part of the app in the background. If that fails, tries again when the network is back, or after a minute.
 */
export async function fetchWithRetry<Part>(load: () => Promise<Part>): Promise<Part> {
  for (;;) {
    try {
      return await load()
    } catch {
      await waitForNetworkReturn(60_000)
    }
  }
}
