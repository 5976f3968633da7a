import { Window } from 'happy-dom'
import { afterAll, beforeAll, vi } from 'vitest'
import { app } from './app'
import { origin } from './testing'

/**
 * Fault of the test's network. `out`: the request never reaches the server. `back`: the server handles the request, but
 * its response is lost. `twice`: the connection breaks before the response, so the browser repeats the request by
 * itself.
 */
export type NetworkFault = 'out' | 'back' | 'twice'

/**
 * Lets a test call the functions of `src/api/` against the sandbox, over a network that can lose requests and
 * responses. Import the functions within the test: `await import('@/api/…')`.
 */
export function useTestPhone() {
  let token = ''
  let pendingRequestCount = 0
  const phone = {
    /** Whether the services send their alternative responses, which they define by `defineAlternatives`. */
    wantsAlternatives: false,
    /** Returns the fault that a request to this path meets, if any. Tests replace this function. */
    findFault: (_path: string): NetworkFault | undefined => undefined,
    async logIn(mobile: string) {
      const body = JSON.stringify({ mobile })
      const headers = { 'content-type': 'application/json' }
      const response = await app.request(`${origin}/sandbox/control/session`, { method: 'POST', body, headers })
      token = (await response.json()).data.ut
      const { minCache } = await import('@/utils/min-cache')
      minCache.clear()
      minCache.set('ut', token)
    },
  }

  async function fetch(requestUrl: string, init: RequestInit) {
    const url = new URL(requestUrl, origin)
    const fault = phone.findFault(url.pathname)
    if (fault === 'out') throw new Error('lost')
    pendingRequestCount++
    const headers = {
      ...init.headers,
      cookie: `ut=${token}`,
      'x-other-answers': String(Number(phone.wantsAlternatives)),
    }
    const sendRequest = async () => app.request(url.href, { ...init, headers })
    if (fault === 'twice') await sendRequest()
    const response = await sendRequest().finally(() => pendingRequestCount--)
    if (fault === 'back') throw new Error('lost')
    return response
  }

  beforeAll(() => {
    const page = new Window({ url: origin }) as unknown as Record<string, unknown>
    const globals = globalThis as Record<string, unknown>
    for (const name of Object.getOwnPropertyNames(page).filter((name) => globals[name] === undefined)) {
      const value = page[name]
      vi.stubGlobal(name, typeof value === 'function' && /^[a-z]/.test(name) ? value.bind(page) : value)
    }
    vi.stubGlobal('fetch', fetch)
    // Timers of up to 5 seconds end at once, so that the app's retries don't slow the test. While a request is pending,
    // they last a little longer, so that the response can arrive first.
    const { setTimeout } = globalThis
    const setShortTimeout = (callback: () => void, ms = 0): unknown =>
      setTimeout(
        () => (pendingRequestCount && ms > 0 ? setShortTimeout(callback, ms - 1) : callback()),
        ms > 5000 ? ms : 0,
      )
    vi.stubGlobal('setTimeout', setShortTimeout)
  })
  afterAll(() => void vi.unstubAllGlobals())
  return phone
}
