/*
 * Checks the URLs that `trackPageView` stores in `globalData`. It stores them synchronously,
 * before the tracking event of the next frame, so the test needn't wait.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import type { Route } from '@/kit/pages'
import { globalData } from '@/utils/global-data'
import { trackPageView } from './page-view'

vi.mock('@/kit/http', () => ({ send: async () => {} }))

const makeRoute = (aliasPath: string, query: object): Route => ({
  name: 'Search',
  path: '',
  aliasPath,
  fullPath: 'whole',
  query,
})

test('a page is reported with the ids of goods and stores, and with nothing that is the shopper’s own', () => {
  setActivePinia(createPinia())
  const own = { token: 'secret', keyword: '孕妇', orderCode: '24', id: '9' }
  // `/search` has none of the permitted ids, so its URL ends without a "?".
  trackPageView(makeRoute('/product', { mpId: '7', storeId: '6', ...own }), makeRoute('/search', own))
  expect(globalData.locationUrl).toMatchObject({
    locationUrlTo: '/product?mpId=7&storeId=6',
    locationUrlFrom: '/search',
  })
})
