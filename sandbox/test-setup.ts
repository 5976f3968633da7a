import { beforeEach } from 'vitest'
import { app } from './app'
import { findHandler } from './service'

// Loads all services before the tests begin, so that no test has to wait for them.
await findHandler('GET', '/')

// Restores the original records before each test, since all tests share them. Also restores them now, since some files
// read records outside of their tests.
const resetRecords = () => app.request('/sandbox/control/reset', { method: 'POST' })
await resetRecords()
beforeEach(resetRecords)
