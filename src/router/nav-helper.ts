import { showToast } from '@/kit/feedback'
import { router, type Query } from '@/kit/pages'

const tabPaths = new Set([
  '/pages/main/index',
  '/pages/main/category',
  '/pages/main/community',
  '/pages/main/cart',
  '/pages/main/mine',
])

/** Lists travel as one text: the server's own links to these pages write them so. */
const joinLists = (query: Query): Query =>
  Object.fromEntries(
    Object.entries(query).map(([name, value]) => [
      name,
      Array.isArray(value)
        ? value.map((item) => (typeof item === 'object' ? JSON.stringify(item) : item)).join(',')
        : value,
    ]),
  )

/** Opens a page by its path, as the retailer's settings name it. */
export function navTo(path: string, query: Query = {}, opening: 'navigateTo' | 'redirectTo' = 'navigateTo'): void {
  if (!path) return showToast({ title: '页面正在开发中...', icon: 'none' })
  if (tabPaths.has(path)) return void router.pushTab({ path })
  // The chat needs to know whose shop it is about, and takes everything else for its own settings.
  const params = path === '/pages/my-sobot/index' ? { storeId: query.storeId } : joinLists(query)
  void (opening === 'redirectTo' ? router.replace({ path, params }) : router.push({ path, params }))
}
