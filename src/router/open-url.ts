import { showToast } from '@/kit/feedback'
import { router, type Query, type Target } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { apiBaseUrl } from '@/utils/settings'
import { navTo } from './nav-helper'

const drawPages = [
  '/pages/activity/lucky-turntable',
  '/pages/activity/golden-eggs',
  '/pages/activity/shake-it',
  '/pages/activity/scratch-card',
]
const gamePages = ['/pages/orchard/game', '/pages/chicken/game']

/**
 * Opens a URL that the retailer's staff have entered, such as behind a picture. Prize draws, the mini-games' pages and
 * the shop's other pages open as pages of the app. All other URLs open in a web view. If the URL belongs to the games'
 * server, the member is logged in there.
 */
export async function openUrl(url: string): Promise<void> {
  const draw = drawPages.find((page) => url.includes(page.slice('/pages/'.length)))
  if (draw) {
    // The URL may have two queries: one before the "#", and one behind it.
    const query = new URLSearchParams(url.split(/[?#]/).slice(1).join('&'))
    return navTo(draw, { hermesId: query.get('hermesId') ?? '' })
  }
  const game = gamePages.find((page) => url.includes(page.slice(1)))
  // Guests get no token yet, since they first have to log in.
  if (game) return void router.push({ path: game, given: minCache.get('ut') ? { token: await loadGameToken() } : {} })
  if (isGameUrl(url)) return navToWebView(url, { token: await loadGameToken() })
  navToWebView(url)
}

/**
 * Returns the token that logs the member into the games. The file with this request is loaded only when a game needs
 * it.
 */
async function loadGameToken() {
  const { getGameToken } = await import('@/api/game')
  return (await getGameToken()).data
}

/**
 * Whether the URL belongs to the games' server. Compares the whole host: the token logs the member in, so a URL that
 * merely contains the host's name must not get it.
 */
function isGameUrl(url: string) {
  const domain = minCache.get('appInfo')?.h5Config?.gameDomain
  return !!domain && hostOf(url) === hostOf(domain.includes('//') ? domain : `https://${domain}`)
}

const hostOf = (url: string) => (URL.canParse(url) ? new URL(url).host : undefined)

/**
 * Returns the page of the app to which a URL of the shop leads. Returns `undefined` for other URLs, including those of
 * ordinary web pages on the shop's server.
 */
export function findAppPage(url: string): Target | undefined {
  if (hostOf(url) !== hostOf(apiBaseUrl)) return
  const { pathname, searchParams, hash } = new URL(url)
  if (pathname !== '/') return
  const scene = searchParams.get('shareCode')
  return scene ? { name: 'WxSharePage', params: { scene } } : { path: hash.slice(1) }
}

/**
 * Opens a web page inside the app. Links other than http and https are refused, since they could run code in the app's
 * name. `given` is passed to the web view page in memory, and never appears in the app's own URL.
 */
export function navToWebView(link: string, given: Query = {}): void {
  const url = link.trim().replace(/^\/\//, 'https://')
  if (!/^https?:\/\//i.test(url)) return showToast({ title: '系统开小差了', icon: 'none' })
  // Encodes the URL, since the web view page decodes its `url` once more than other pages. Links from the server need
  // that.
  const webView = { path: '/pages/web-view/index', params: { url: encodeURIComponent(url) }, given }
  void router.push(findAppPage(url) ?? webView)
}
