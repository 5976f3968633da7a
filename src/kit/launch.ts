import { Capacitor } from './shell'

export interface LaunchOptions {
  path: string
  query: Record<string, string>
}

/**
 * Tells each link that opens the app, the one of its start included: phones keep what nobody has heard yet. A browser
 * has its own address alone.
 */
export function onAppLink(handler: (link: LaunchOptions) => void): void {
  if (!Capacitor.isNativePlatform()) return location.search ? handler(readLaunch(location.search)) : undefined
  void import('@capacitor/app').then(({ App }) => App.addListener('appUrlOpen', ({ url }) => handler(readLaunch(url))))
}

/** Links of the app's own scheme may leave the question mark out: "varnel://name=Hermes&hermesId=5". */
function readLaunch(link: string): LaunchOptions {
  const [, path = '', search = ''] = /^(?:[a-z]+:\/\/)?([^?=]*(?=\?|$))?\??([^#]*)/i.exec(link) ?? []
  return { path, query: Object.fromEntries(new URLSearchParams(search)) }
}
