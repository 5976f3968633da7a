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

/** Opens an address that the retailer's staff has put on a page. */
export async function openAddress(address: string): Promise<void> {
  const draw = drawPages.find((page) => address.includes(page.slice('/pages/'.length)))
  if (draw) {
    // In a page with an address of its own behind "#" there may be two queries.
    const query = new URLSearchParams(address.split(/[?#]/).slice(1).join('&'))
    return navTo(draw, { hermesId: query.get('hermesId') ?? '' })
  }
  const game = gamePages.find((page) => address.includes(page.slice(1)))
  // Guests log in on the way to it.
  if (game) return void router.push({ path: game, given: minCache.get('ut') ? { token: await askGameToken() } : {} })
  if (isGameHost(address)) return navToWebView(address, { token: await askGameToken() })
  navToWebView(address)
}

/** The games' calls come with the first game. */
async function askGameToken() {
  const { getGameToken } = await import('@/api/game')
  return (await getGameToken()).data
}

/** The token logs the member in: an address that only mentions the game's host must not get it. */
function isGameHost(address: string) {
  const domain = minCache.get('appInfo')?.h5Config?.gameDomain
  return !!domain && hostOf(address) === hostOf(domain.includes('//') ? domain : `https://${domain}`)
}

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).host : undefined)

/** The page of the app that an address of the shop itself stands for. The shop's host has other web pages as well. */
export function ownPage(address: string): Target | undefined {
  if (hostOf(address) !== hostOf(apiBaseUrl)) return
  const { pathname, searchParams, hash } = new URL(address)
  if (pathname !== '/') return
  const scene = searchParams.get('shareCode')
  return scene ? { name: 'WxSharePage', params: { scene } } : { path: hash.slice(1) }
}

/**
 * Opens an address inside the app: web pages alone, since other schemes could act in our name. What is given besides goes
 * to that page only, and never into the app's own address.
 */
export function navToWebView(link: string, given: Query = {}): void {
  const address = link.trim().replace(/^\/\//, 'https://')
  if (!/^https?:\/\//i.test(address)) return showToast({ title: '系统开小差了', icon: 'none' })
  // The web view page decodes it once more, as it does for the links that the server makes.
  const webView = { path: '/pages/web-view/index', params: { url: encodeURIComponent(address) }, given }
  void router.push(ownPage(address) ?? webView)
}
