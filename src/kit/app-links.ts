import { App } from '@capacitor/app'
import { withoutTextBehindLink } from './pages/url'
import { Capacitor } from './shell'

export interface LaunchOptions {
  path: string
  query: Record<string, string>
}

/**
 * Calls `handler` with each link that opens the app, including the link that started it. In a browser, the only link is
 * the page's own query. The caller has to read it early and to pass it as `search`, since the address changes when the
 * first page opens.
 */
export function onAppLink(handler: (link: LaunchOptions) => void, search = ''): void {
  if (Capacitor.isNativePlatform()) void App.addListener('appUrlOpen', ({ url }) => handler(parseLink(url)))
  else handler(parseLink(search))
}

/**
 * Splits a link into its path and query. Links of the app's own scheme may lack the question mark, as in
 * "varnel://name=Hermes&hermesId=5".
 */
function parseLink(link: string): LaunchOptions {
  const [, path = '', search = ''] =
    /^(?:[a-z]+:\/\/)?([^?=]*(?=\?|$))?\??([^#]*)/i.exec(withoutTextBehindLink(link)) ?? []
  return { path, query: Object.fromEntries(new URLSearchParams(search)) }
}
