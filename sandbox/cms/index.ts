/*
 * Gathers the page templates into one list and answers two kinds of request from it: one for a
 * whole page, one for a single block of a page. Both build the page's blocks anew, in the context
 * of the store that the query names, so a block gets the same id in either answer as long as its
 * position is the same.
 */
import { pageContextOf, findBlock, toReleasedPage, type CmsPageTemplate } from './page'
import activities from './pages/activities'
import articles from './pages/articles'
import bars from './pages/bars'
import cart from './pages/cart'
import categories from './pages/categories'
import festival from './pages/festival'
import home from './pages/home'
import mine from './pages/mine'
import outdoors from './pages/outdoors'
import pointsMall from './pages/points-mall'
import product from './pages/product'
import results from './pages/results'
import shops from './pages/shops'
import splash from './pages/splash'
import storeHome from './pages/store-home'
import purchaseKinds from './pages/purchase-kinds'

/**
 * Order matters: a query without an id gets the first page of its type.
 */
export const cmsPages: CmsPageTemplate[] = [
  home,
  festival,
  outdoors,
  shops,
  purchaseKinds,
  pointsMall,
  storeHome,
  splash,
  product,
  cart,
  mine,
  results,
  ...bars,
  ...categories,
  ...activities,
  ...articles,
]

/**
 * Returns the retailer-made page that `query` names by its type, or by its type and id. `undefined` if there is no such
 * page.
 */
export function findReleasedPage(query: Record<string, any>) {
  const page = cmsPages.find(({ type, id }) => type === Number(query.type) && (!query.id || id === Number(query.id)))
  return page && toReleasedPage(page, pageContextOf(query))
}

export function findRequestedBlock(query: Record<string, any>) {
  const moduleId = Number(query.moduleId)
  // Block ids start at the page's id times 10,000, plus 100 for the first block and 100 more for
  // each further position. So 1500200 leads to page 150 and its second block. A page has room for
  // 99 blocks before its ids would run into those of the next page id.
  const page = cmsPages.find(({ id }) => id === Math.floor(moduleId / 10_000))
  return page && findBlock(page, moduleId, pageContextOf(query))
}
