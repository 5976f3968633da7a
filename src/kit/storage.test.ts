/*
 * Checks the storage against a fake phone whose second storage is the map `copies`. The entries
 * travel from `storage` through the mocked bridge into that map, and come back through
 * restoreStorage.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { restoreStorage, storage } from './storage'

/**
 * The mock's factory is moved above the imports and runs while they load, so the map has to be
 * hoisted too.
 */
const { copies } = vi.hoisted(() => ({ copies: new Map<string, string>() }))

vi.mock('./shell', () => {
  type Copy = { key: string; value: string }
  const phone: Record<string, (copy: Copy) => unknown> = {
    keys: () => ({ keys: [...copies.keys()] }),
    get: ({ key }: Copy) => ({ value: copies.get(key) ?? null }),
    set: ({ key, value }: Copy) => copies.set(key, value),
    remove: ({ key }: Copy) => copies.delete(key),
  }
  const nativePromise = async (_plugin: string, method: string, options: Copy) => phone[method]?.(options)
  return { Capacitor: { isNativePlatform: () => true, nativePromise } }
})

beforeEach(() => localStorage.clear())

it('restores the entries that the phone has deleted from localStorage', async () => {
  storage.set('ut', { data: 'token' })
  storage.set('theme', 'true')
  storage.remove('theme')
  // The storage doesn't wait for its calls to the phone, so the copies may change later than the
  // entries.
  await vi.waitFor(() => expect([...copies.keys()]).toEqual(['ut']))

  localStorage.clear()
  await restoreStorage()
  expect(storage.get('ut')).toEqual({ data: 'token' })

  // The localStorage still has an entry here, so restoreStorage returns early and the older copy
  // can't overwrite the newer value.
  copies.set('ut', '"older"')
  await restoreStorage()
  expect(storage.get('ut')).toEqual({ data: 'token' })
})

it('clear deletes the shopper’s entries, but not those of the platform layer', async () => {
  storage.set('kit.privacy', '3')
  storage.set('ut', 'token')
  expect(storage.keys()).toEqual(['ut'])
  storage.clear()
  expect([storage.get('ut'), storage.get('kit.privacy')]).toEqual([undefined, '3'])
})

it('keeps data in memory if localStorage is full', () => {
  storage.set('ut', 'older')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const setItem = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  storage.set('ut', 'token')
  // The new value is read from memory. The null shows that 'older' was removed and can't return at
  // the next start.
  expect([storage.get('ut'), localStorage.getItem('ut')]).toEqual(['token', null])
  setItem.mockRestore()
  storage.clear()
  expect([storage.get('ut'), storage.keys()]).toEqual([undefined, []])
})
