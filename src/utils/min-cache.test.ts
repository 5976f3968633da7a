/*
 * Checks expiry, failures of the storage and clearing. Each test starts with an empty storage and
 * a fake clock, and a further `MinCache` plays the restarted app, since it reads the storage
 * afresh.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/kit/storage'
import { MinCache } from './min-cache'

beforeEach(() => {
  vi.useFakeTimers()
  storage.clear()
})

test('an expired entry is returned until `has` has checked it, and again after a restart', () => {
  new MinCache().set('ut', 'token')
  const cache = new MinCache()
  // One second more than the default life of 1200.
  vi.advanceTimersByTime(1201_000)
  expect(cache.get('ut')).toBe('token')
  expect(cache.has('ut')).toBe(false)
  expect(cache.get('ut')).toBeUndefined()
  // `has` removed the entry from memory only, because its key doesn't begin with `_`.
  expect(new MinCache().get('ut')).toBe('token')

  cache.set('theme', true, 0)
  vi.advanceTimersByTime(1e12)
  expect(cache.has('theme')).toBe(true)
})

test('an unreadable entry in localStorage doesn’t affect the others', () => {
  new MinCache().set('ut', 'token')
  localStorage.setItem('foreign', 'no json')
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  expect(new MinCache().get('ut')).toBe('token')
})

test('a full storage keeps the old value', () => {
  const cache = new MinCache()
  cache.set('city', 'old')
  // `set` writes to the storage before it changes the memory, so a throw here leaves 'old' in
  // both.
  vi.spyOn(storage, 'set').mockImplementationOnce(() => {
    throw new Error('full')
  })
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  expect(cache.set('city', 'new')).toBeUndefined()
  expect(cache.get('city')).toBe('old')
})

test('clear deletes all entries, even those that weren’t stored by the cache', () => {
  storage.set('storeId', '7')
  const cache = new MinCache()
  // The bare text '7' has no `data` field.
  expect(cache.get('storeId')).toBeUndefined()
  cache.set('city', 'x')
  cache.clear()
  expect([cache.get('city'), storage.keys()]).toEqual([undefined, []])
})
