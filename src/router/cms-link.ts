import type { CmsLink } from '@/api/cms'
import { CmsPageType, linkTypes } from '@/api/codes/page'
import { SearchPageType } from '@/api/codes/search'
import { showToast } from '@/kit/feedback'
import { router, type Query } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { isSingleStore } from '@/store/shop'
import { tellFailedTap } from '@/utils/failed-tap'
import { minCache } from '@/utils/min-cache'
import { navTo, navToWebView } from './nav-helper'

const drawPages = [
  '/pages/activity/lucky-turntable',
  '/pages/activity/golden-eggs',
  '/pages/activity/shake-it',
  '/pages/activity/scratch-card',
]
const gamePages = ['/pages/orchard/game', '/pages/chicken/game']

const sayUnbuilt = () => showToast({ title: '页面正在开发中...', icon: 'none' })
const appInfo = () => minCache.get('appInfo')

/** Opens what a link of a retailer-made page leads to. */
export function cmsLinkJump(link?: Partial<CmsLink>, extra: Query = {}): void {
  if (!link || !Object.keys(link).length) return
  const { type } = link
  const data = link.data ?? ''
  const ref = link.ref?.[0]
  const mall = link.pageType === CmsPageType.pointsMall ? { pageType: SearchPageType.points } : {}
  switch (type) {
    case linkTypes.address:
      return void openAddress(data).catch(tellFailedTap)
    case linkTypes.product:
      return navTo('/pages/product/detail', { mpId: ref?.mpId, ...mall })
    case linkTypes.keyword:
      return navTo('/pages/search/result', { keyword: data, ...mall })
    case linkTypes.namedPage:
      return void openNamedPage(data, extra).catch(tellFailedTap)
    case linkTypes.category:
      return navTo('/pages/search/result', { navCategoryIds: ref?.id, pageType: SearchPageType.category, ...mall })
    case linkTypes.content:
      return openContent(ref)
    default:
      showToast({ title: '系统开小差了', icon: 'none' })
  }
}

async function openAddress(address: string) {
  if (!address) return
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
  const domain = appInfo()?.h5Config?.gameDomain
  return !!domain && hostOf(address) === hostOf(domain.includes('//') ? domain : `https://${domain}`)
}

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).host : undefined)

async function openNamedPage(label: string, extra: Query) {
  const { cmsNamedPages } = await import('./cms-named-pages')
  const page = cmsNamedPages.find((row) => row.label === label)
  if (!page) return sayUnbuilt()
  if (!page.path.startsWith('/pages/store')) return navTo(page.path, { ...page, ...extra })
  if (isSingleStore()) return
  navTo(page.path, { ...page, storeId: storage.get('storeId'), ...extra })
}

function openContent(content?: NonNullable<CmsLink['ref']>[number]) {
  const { type, id } = content ?? {}
  if (type === CmsPageType.article) return navTo('/pages/community/message-detail', { id })
  if (type === CmsPageType.marketing || type === CmsPageType.campaign)
    return navTo('/pages/example/marketing', { id, type })
  sayUnbuilt()
}
