/*
 * Mounts the product strip with mocked product and price requests, and checks which response it
 * shows and what its buttons do. The second test also steers it through `minCache`, where the
 * current store changes while the strip stays mounted.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { searchResultMpPriceStockList } from '@/api/price'
import { getProductInfo } from '@/api/product'
import { feedback } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { globalStore } from '@/store'
import { useCartStore } from '@/store/modules/cart'
import { minCache } from '@/utils/min-cache'
import productTitleGoods from './productTitleGoods.vue'

vi.mock('@/api/product', () => ({ getProductInfo: vi.fn() }))
vi.mock('@/api/price', async (load) => ({ ...(await load<object>()), searchResultMpPriceStockList: vi.fn() }))

const productResponse = (chineseName: string) => ({ code: '0', data: { productInfoVO: { chineseName } } }) as any
const priceResponse = (storeId: number) => ({ code: '0', data: [{ mpId: 1, canAddCart: true, storeId }] }) as any
const mountProductStrip = () => mount(productTitleGoods, { props: { mpId: 1 }, global: { plugins: [globalStore] } })

test('a late response for the last product doesn’t replace the new product’s name', async () => {
  vi.mocked(searchResultMpPriceStockList).mockResolvedValue(priceResponse(7))
  const responders: ((response: any) => void)[] = []
  // Each request stays pending until its responder is called. The index is the order of the
  // requests: 0 for product 1, 1 for product 2.
  vi.mocked(getProductInfo).mockImplementation(() => new Promise((resolve) => responders.push(resolve)))
  const strip = mountProductStrip()
  await strip.setProps({ mpId: 2 })
  // The newer product is answered first, so a strip that took every response would end up with the
  // name of product 1.
  responders[1](productResponse('苹果'))
  responders[0](productResponse('梨'))
  await flushPromises()
  expect(strip.text()).toBe('苹果')
})

test('in an app of a single store, a product of another store can be neither opened nor bought', async () => {
  vi.mocked(getProductInfo).mockResolvedValue(productResponse('梨'))
  vi.mocked(searchResultMpPriceStockList).mockResolvedValue(priceResponse(7))
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  minCache.set('appInfo', { domainMode: 2 } as any)
  minCache.set('store', { storeId: 8 } as any)
  const strip = mountProductStrip()
  await flushPromises()
  for (const button of strip.findAll('button')) {
    // Otherwise the toast of the first button would satisfy the check for the second.
    feedback.toast = undefined
    await button.trigger('click')
    expect(feedback.toast).toMatchObject({ title: '该商品在当前门店不可售' })
  }
  // Without this count, the loop would also pass for a strip without buttons.
  expect(strip.findAll('button')).toHaveLength(2)
  expect(push).not.toHaveBeenCalled()
  expect(useCartStore().show).toBe(false)

  // Now the store matches the 7 in the price response, so the same strip opens the product without
  // being mounted again.
  minCache.set('store', { storeId: 7 } as any)
  await strip.get('button').trigger('click')
  expect(push).toHaveBeenCalledWith(expect.objectContaining({ name: 'ProductDetail', params: { mpId: 1 } }))
})
