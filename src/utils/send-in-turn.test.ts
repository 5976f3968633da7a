import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Capacitor } from '@/kit/shell'
import { minRequest } from './request/min-request'
import { sendInTurn } from './send-in-turn'
import { sendOnce, sendWithRetry } from './sending'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

const update = (name: string) => minRequest.post('/address/update', { name })
const updateWithRetry = (name: string) => sendWithRetry(() => update(name))
const updateOnce = (name: string) => sendOnce({ name, send: () => update(name), find: async () => undefined })

test.each([
  ['repeated', 'browser', updateWithRetry, ['王小名', '王小名', '王小明']],
  ['repeated', 'phone app', updateWithRetry, ['王小名', '王小名', '王小明']],
  ['given up', 'browser', updateOnce, ['王小名', '王小明']],
])(
  'a first change without a response is %s after 15 s, and the second change follows, in the %s',
  async (_, shell, save, names) => {
    const sentNames: string[] = []
    function respond(body: unknown, signal?: AbortSignal | null) {
      sentNames.push(JSON.parse(String(body)).name)
      if (sentNames.length > 1) return true
      return new Promise<never>((_, reject) => signal?.addEventListener('abort', reject))
    }
    vi.stubGlobal('fetch', async (_: string, { body, signal }: RequestInit) => {
      await respond(body, signal)
      return new Response('{"code":"0"}')
    })
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(shell === 'phone app')
    vi.spyOn(Capacitor, 'nativePromise').mockImplementation(async (_, __, request: any) => {
      await respond(request.data)
      return { data: { code: '0' }, status: 200, headers: {} }
    })

    void sendInTurn('address', () => save('王小名')).catch(() => {})
    await vi.advanceTimersByTimeAsync(5000)
    const second = sendInTurn('address', () => save('王小明'))
    await vi.advanceTimersByTimeAsync(9000)
    expect(sentNames).toEqual(['王小名'])
    await vi.advanceTimersByTimeAsync(3000)
    expect(sentNames).toEqual(names)
    await second
  },
)
