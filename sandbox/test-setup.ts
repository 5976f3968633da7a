import { beforeEach } from 'vitest'
import { app } from './app'

// All files share one world.
beforeEach(() => app.request('/sandbox/control/reset', { method: 'POST' }))
