import { enableAutoUnmount } from '@vue/test-utils'
import { afterAll, afterEach, vi } from 'vitest'
import '@/store' // creates the stores, which components then find without a plugin

// Unmounts all components after each test. Otherwise they would send requests, render and listen to events during the
// next test.
enableAutoUnmount(afterEach)
// Removes the environment settings of a test file, since the next file runs in the same thread.
afterAll(() => void vi.unstubAllEnvs())

// Lets `fetch` fail, so that no test sends requests. Only urls that need no network still load.
const { fetch } = globalThis
globalThis.fetch = async (url, options) => {
  if (/^(data|blob):/.test(String(url))) return fetch(url, options)
  throw new TypeError('Failed to fetch')
}

// Lets `vi.waitFor` wait up to 25 seconds by default, since a busy machine needs seconds to load a file.
const { waitFor } = vi
vi.waitFor = (isMet, options = 25_000) => waitFor(isMet, options)
