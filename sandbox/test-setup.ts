import { beforeEach } from 'vitest'
import { app } from './app'
import { findAnswer } from './service'

// All services are loaded here, where no test waits for them.
await findAnswer('GET', '/')

// All files share one world.
beforeEach(() => app.request('/sandbox/control/reset', { method: 'POST' }))
