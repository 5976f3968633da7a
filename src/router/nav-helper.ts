import { showToast } from '@/kit/feedback'
import { router, type Query } from '@/kit/pages'

const tabPaths = new Set([
  '/pages/main/index',
  '/pages/main/category',
  '/pages/main/community',
  '/pages/main/cart',
  '/pages/main/mine',
])

/** Joins each list into one text with commas, as in the server's own links to these pages. */
const joinLists = (query: Query): Query =>
  Object.fromEntries(
    Object.entries(query).map(([name, value]) => [
      name,
      Array.isArray(value)
        ? value.map((item) => (typeof item === 'object' ? JSON.stringify(item) : item)).join(',')
        : value,
    ]),
  )

/**
 * Opens a page by its path, as used in the retailer's settings. An empty path stands for a page that doesn't exist yet.
 */
export function navTo(path: string, query: Query = {}, opening: 'navigateTo' | 'redirectTo' = 'navigateTo'): void {
  if (!path) return showToast({ title: '页面正在开发中...', icon: 'none' })
  if (tabPaths.has(path)) return void router.pushTab({ path })
  // The chat gets only the store's id, since it would treat all other parameters as its own settings.
  const params = path === '/pages/my-sobot/index' ? { storeId: query.storeId } : joinLists(query)
  void (opening === 'redirectTo' ? router.replace({ path, params }) : router.push({ path, params }))
}
