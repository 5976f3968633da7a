import { App } from '@capacitor/app'
import { withoutTail } from './pages/address'
import { Capacitor } from './shell'

export interface LaunchOptions {
  path: string
  query: Record<string, string>
}

/**
 * Tells each link that opens the app, the one of its start included: phones keep what nobody has heard yet. A browser
 * has its own address alone, whose query goes when the first page opens.
 */
export function onAppLink(handler: (link: LaunchOptions) => void, search = ''): void {
  if (Capacitor.isNativePlatform()) void App.addListener('appUrlOpen', ({ url }) => handler(readLaunch(url)))
  else handler(readLaunch(search))
}

/** Links of the app's own scheme may leave the question mark out: "varnel://name=Hermes&hermesId=5". */
function readLaunch(link: string): LaunchOptions {
  const [, path = '', search = ''] = /^(?:[a-z]+:\/\/)?([^?=]*(?=\?|$))?\??([^#]*)/i.exec(withoutTail(link)) ?? []
  return { path, query: Object.fromEntries(new URLSearchParams(search)) }
}
