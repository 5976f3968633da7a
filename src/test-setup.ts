import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, vi } from 'vitest'
import '@/store' // components find their stores without a plugin

// What stays mounted would go on asking, drawing and listening through the next test.
enableAutoUnmount(afterEach)

// Waits for a condition as long as a test may take: a busy machine needs seconds to fetch a file.
const { waitFor } = vi
vi.waitFor = (isMet, options = 25_000) => waitFor(isMet, options)
