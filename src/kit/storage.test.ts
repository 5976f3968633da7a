import { beforeEach, expect, it, vi } from 'vitest'
import { restoreStorage, storage } from './storage'

const { copies } = vi.hoisted(() => ({ copies: new Map<string, string>() }))

vi.mock('./shell', () => ({ Capacitor: { isNativePlatform: () => true } }))
vi.mock('@capacitor/preferences', () => ({
  Preferences: {
    keys: async () => ({ keys: [...copies.keys()] }),
    get: async ({ key }: { key: string }) => ({ value: copies.get(key) ?? null }),
    set: async ({ key, value }: { key: string; value: string }) => copies.set(key, value),
    remove: async ({ key }: { key: string }) => copies.delete(key),
  },
}))

beforeEach(() => localStorage.clear())

it('brings back what the phone has emptied', async () => {
  storage.set('ut', { data: 'token' })
  storage.set('theme', 'true')
  storage.remove('theme')
  await vi.waitFor(() => expect([...copies.keys()]).toEqual(['ut']))

  localStorage.clear()
  await restoreStorage()
  expect(storage.get('ut')).toEqual({ data: 'token' })

  copies.set('ut', '"older"')
  await restoreStorage()
  expect(storage.get('ut')).toEqual({ data: 'token' })
})

it('forgets the shopper, not what the platform layer keeps for itself', async () => {
  storage.set('kit.privacy', '3')
  storage.set('ut', 'token')
  expect(storage.keys()).toEqual(['ut'])
  storage.clear()
  expect([storage.get('ut'), storage.get('kit.privacy')]).toEqual([undefined, '3'])
})
