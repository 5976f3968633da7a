/*
 * Runs `ensureLoggedIn` against a plain array of pages, where the mocked `push` adds the login
 * page at once.
 */
import { expect, test, vi } from 'vitest'
import { createPage, type Page, type PageRecord, type Route } from '@/kit/pages/page'
import { ensureLoggedIn } from './use-login-gate'

const router = vi.hoisted(() => ({ pages: [] as Page[], push: vi.fn<(name: string) => Promise<void>>() }))
vi.mock('@/kit/pages', async (original) => ({ ...(await original<object>()), router }))

test('two taps open a single login page, but a page that is opened over it can open another one', async () => {
  const openPage = (name: string) => void router.pages.push(createPage({ name } as PageRecord, {} as Route))
  router.push.mockImplementation(async (name) => openPage(name))
  for (const name of ['ProductDetail', 'ProductDetail']) {
    openPage(name)
    void ensureLoggedIn()
    // By now `UserLogin` is on top, so this call joins the pending login. The second
    // `ProductDetail` is a new page object and gets its own.
    void ensureLoggedIn()
  }
  const names = router.pages.map(({ record }) => record.name)
  expect(names).toEqual(['ProductDetail', 'UserLogin', 'ProductDetail', 'UserLogin'])
})
