/*
 * Mounts the category page with a page object built by hand and checks when its selection survives
 * another show. Requests end in one mocked `send`, which picks a response by the end of the URL's
 * path. Emitting `show` on the provided page stands in for the shopper's return.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { createPage } from '@/kit/pages/page'
import { pageKey } from '@/kit/pages/hooks'
import { globalStore } from '@/store'
import { minCache } from '@/utils/min-cache'
import Category from './category.vue'

/**
 * `vi.mock` is moved above the imports, so the mock that its factory uses must be hoisted too.
 */
const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

const responses: Record<string, object> = {
  'release/get': { moduleList: [{ id: 1, templateCode: 'platform-category', templateVariable: {} }] },
  'first/list': { categoryList: ['水果', '手机'].map((name, id) => ({ id, name })) },
  'searchCategory/list': { 1: { children: [{ id: 5, name: '智能手机' }] } },
}

test('the chosen category stays chosen when the page shows again, until the shopper’s place changes', async () => {
  send.mockImplementation(async ({ url }: { url: string }) => {
    const path = Object.keys(responses).find((end) => url.split('?')[0].endsWith(end))
    // Paths without an entry in `responses` succeed with the data 0.
    return { data: { code: '0', data: responses[path!] ?? 0 }, statusCode: 200, header: {}, cookies: [] }
  })
  const route = { name: 'Category' as const, path: '/pages/main/category', aliasPath: '', fullPath: '', query: {} }
  const page = createPage({ ...route, title: '分类', load: vi.fn() }, route)
  const view = mount(Category, {
    global: {
      plugins: [globalStore],
      provide: { [pageKey as symbol]: page },
      stubs: { mContainer: { template: '<div><slot /></div>' } },
    },
  })
  const setAddressAndShowPage = async (detailAddress: string) => {
    minCache.set('location', { detailAddress })
    page.emit('show')
    await flushPromises()
  }
  const selectedCategory = () => view.get('nav [aria-selected=true]').text()

  await setAddressAndShowPage('世纪大道 100 号')
  // The second button is 手机 with id 1, the key under which the subcategories are listed.
  await view.findAll('nav button')[1].trigger('click')
  expect(view.text()).toContain('智能手机')
  await setAddressAndShowPage('世纪大道 100 号')
  expect(selectedCategory()).toBe('手机')
  await setAddressAndShowPage('南京西路 1 号')
  expect(selectedCategory()).toBe('水果')
})
