/*
 * Checks the time limit of browser uploads with faked timers, a stubbed `fetch` and a request that
 * never answers by itself.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { PhoneError } from './failure'
import { uploadFile } from './upload'

afterEach(() => vi.unstubAllGlobals())

test('an upload that stands still for a minute gives up, a slow one does not', async () => {
  vi.useFakeTimers()
  let upload!: EventTarget
  class SilentRequest extends EventTarget {
    /**
     * The inner `upload` is the request's field, the outer one the test's variable. Both hold the
     * same target, so the test can send progress events.
     */
    upload = (upload = new EventTarget())
    open() {}
    setRequestHeader() {}
    send() {}
    /**
     * `uploadFile` rejects on this event, not on the call of `abort` itself.
     */
    abort() {
      this.dispatchEvent(new Event('abort'))
    }
  }
  vi.stubGlobal('XMLHttpRequest', SilentRequest)
  vi.stubGlobal('fetch', async () => new Response('picture'))
  const failed = vi.fn()
  uploadFile({ url: '/add', file: 'blob:a', name: 'file' }).catch(failed)

  await vi.advanceTimersByTimeAsync(50_000)
  upload.dispatchEvent(new ProgressEvent('progress', { loaded: 1, total: 2 }))
  await vi.advanceTimersByTimeAsync(50_000)
  expect(failed).not.toHaveBeenCalled()
  // Only now have 60 seconds passed since the progress at 50 seconds, which restarted the timer.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(failed).toHaveBeenCalledWith(expect.any(PhoneError))
})
