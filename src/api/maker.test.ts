import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { feedback } from '@/kit/feedback'
import { getMakerInfoByUserId } from './maker'

const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

test('who is refused a maker’s record, or gets an empty one, is no maker; a lost answer tells nothing', async () => {
  for (const reply of [
    { code: '1', message: '创客不存在' },
    { code: '0', data: null },
    { code: '0', data: {} },
  ]) {
    send.mockResolvedValue({ data: reply, header: {}, cookies: [] })
    expect((await getMakerInfoByUserId()).data.makerStatus).toBe(0)
  }
  expect(feedback.toast).toBeUndefined()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  send.mockRejectedValue(new PhoneError('request:fail'))
  await expect(getMakerInfoByUserId()).rejects.toBeInstanceOf(PhoneError)
})
