/*
 * Turns a link record into a navigation or a toast. `cmsLinkJump` picks the target by the link's
 * `type`: simple targets go straight to `navTo`, while web addresses and labelled pages pass
 * through async helpers that load their modules on first use. Only the first entry of `ref`
 * counts.
 */
import type { CmsLink } from '@/api/cms'
import { CmsPageType, linkTypes } from '@/api/codes/page'
import { SearchPageType } from '@/api/codes/search'
import { showToast } from '@/kit/feedback'
import type { Query } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { isSingleStore } from '@/store/shop'
import { showTapError } from '@/utils/failed-tap'
import { navTo } from './nav-helper'

const showUnderConstructionToast = () => showToast({ title: '页面正在开发中...', icon: 'none' })

/**
 * Opens the target of a link that the retailer has set, such as behind an advert. `extra` contains further parameters
 * for a page that is linked by its label.
 */
export function cmsLinkJump(link?: Partial<CmsLink>, extra: Query = {}): void {
  if (!link || !Object.keys(link).length) return
  const { type } = link
  const data = link.data ?? ''
  const ref = link.ref?.[0]
  const mall = link.pageType === CmsPageType.pointsMall ? { pageType: SearchPageType.points } : {}
  switch (type) {
    case linkTypes.address:
      // This function returns at once, so the `catch` has to report a failed import or opening.
      // Otherwise the rejection would go unhandled.
      return void openUrl(data).catch(showTapError)
    case linkTypes.product:
      return navTo('/pages/product/detail', { mpId: ref?.mpId, ...mall })
    case linkTypes.keyword:
      return navTo('/pages/search/result', { keyword: data, ...mall })
    case linkTypes.namedPage:
      return void openNamedPage(data, extra).catch(showTapError)
    case linkTypes.category:
      // `mall` comes last on purpose: for a link of the points mall, its `pageType` replaces
      // `SearchPageType.category`.
      return navTo('/pages/search/result', { navCategoryIds: ref?.id, pageType: SearchPageType.category, ...mall })
    case linkTypes.content:
      return openLinkedContent(ref)
    default:
      showToast({ title: '系统开小差了', icon: 'none' })
  }
}

async function openUrl(url: string) {
  if (url) await (await import('./open-url')).openUrl(url)
}

async function openNamedPage(label: string, extra: Query) {
  const { cmsNamedPages } = await import('./cms-named-pages')
  const page = cmsNamedPages.find((row) => row.label === label)
  if (!page) return showUnderConstructionToast()
  if (!page.path.startsWith('/pages/store')) return navTo(page.path, { ...page, ...extra })
  // With a single store, a link to a store page does nothing, not even show a toast.
  if (isSingleStore()) return
  // Later entries win: `extra` can replace the stored `storeId`, and both can replace fields of
  // the row.
  navTo(page.path, { ...page, storeId: storage.get('storeId'), ...extra })
}

function openLinkedContent(content?: NonNullable<CmsLink['ref']>[number]) {
  const { type, id } = content ?? {}
  if (type === CmsPageType.article) return navTo('/pages/community/message-detail', { id })
  if (type === CmsPageType.marketing || type === CmsPageType.campaign)
    return navTo('/pages/example/marketing', { id, type })
  showUnderConstructionToast()
}
