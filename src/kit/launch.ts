import { Capacitor } from './shell'

export interface LaunchOptions {
  path: string
  query: Record<string, string>
}

/** What the app was started with: a browser's address, or on a phone the link that opened the app. */
export async function getLaunchOptions(): Promise<LaunchOptions> {
  if (!Capacitor.isNativePlatform()) return readLaunch(location.search)
  const { App } = await import('@capacitor/app')
  return readLaunch((await App.getLaunchUrl())?.url ?? '')
}

/** Links of the app's own scheme may leave the question mark out: "varnel://name=Hermes&hermesId=5". */
function readLaunch(link: string): LaunchOptions {
  const [, path = '', search = ''] = /^(?:[a-z]+:\/\/)?([^?=]*(?=\?|$))?\??([^#]*)/i.exec(link) ?? []
  return { path, query: Object.fromEntries(new URLSearchParams(search)) }
}
