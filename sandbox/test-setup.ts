import { beforeEach } from 'vitest'
import { app } from './app'
import { findAnswer } from './service'

// All services are loaded here, where no test waits for them.
await findAnswer('GET', '/')

// All files share one world, also what they read of it outside their tests.
const begin = () => app.request('/sandbox/control/reset', { method: 'POST' })
await begin()
beforeEach(begin)
