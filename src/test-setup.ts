import { enableAutoUnmount } from '@vue/test-utils'
import { afterAll, afterEach, vi } from 'vitest'
import '@/store' // components find their stores without a plugin

// What stays mounted would go on asking, drawing and listening through the next test.
enableAutoUnmount(afterEach)
// The settings are those of the whole thread: the next file would start with this one's.
afterAll(() => void vi.unstubAllEnvs())

// Waits for a condition as long as a test may take: a busy machine needs seconds to fetch a file.
const { waitFor } = vi
vi.waitFor = (isMet, options = 25_000) => waitFor(isMet, options)
