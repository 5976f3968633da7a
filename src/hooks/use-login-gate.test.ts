import { expect, test, vi } from 'vitest'
import { createPage, type Page, type PageRecord, type Route } from '@/kit/pages/page'
import { asMember } from './use-login-gate'

const router = vi.hoisted(() => ({ pages: [] as Page[], push: vi.fn<(name: string) => Promise<void>>() }))
vi.mock('@/kit/pages', async (original) => ({ ...(await original<object>()), router }))

test('two taps open one login, and goods that a link has opened over it ask for their own', async () => {
  const open = (name: string) => void router.pages.push(createPage({ name } as PageRecord, {} as Route))
  router.push.mockImplementation(async (name) => open(name))
  for (const name of ['ProductDetail', 'ProductDetail']) {
    open(name)
    void asMember()
    void asMember()
  }
  const names = router.pages.map(({ record }) => record.name)
  expect(names).toEqual(['ProductDetail', 'UserLogin', 'ProductDetail', 'UserLogin'])
})
