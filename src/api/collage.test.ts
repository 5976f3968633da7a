import { expect, test, vi } from 'vitest'
import { getCollageInfo, getOwnCollageGroups } from './collage'

const kit = vi.hoisted(() => ({ send: vi.fn<() => Promise<object>>() }))
vi.mock('@/kit/http', () => ({ send: kit.send }))

test.each([
  ['any group', () => getCollageInfo({ codes: 'a' })],
  ['an own group', () => getOwnCollageGroups({ page: 1, limit: 10, status: 1 })],
])('the end of %s is read even if the service sends it in milliseconds only', async (_, load) => {
  const rows = [{ expiredTime: '2026-01-02 03:04:05' }, { expiredTime: '', expiredTimeMillisecond: 5 }, {}]
  kit.send.mockResolvedValue({ data: { code: '0', data: rows }, cookies: [], header: {} })
  const { data } = await load()
  expect(data.map(({ expiredTime }) => expiredTime)).toEqual(['2026-01-02 03:04:05', 5, undefined])
})
