import { expect, test, vi } from 'vitest'
import { noteAnswer, noteLoss, onNetworkReturn } from './network'

vi.useFakeTimers()
const pass = (ms: number) => vi.advanceTimersByTime(ms)

test('the network is back with the first answer to what was asked after a loss', () => {
  const back = vi.fn()
  onNetworkReturn(back)
  const before = performance.now()
  noteAnswer(before)
  pass(10)
  noteLoss()
  noteAnswer(before)
  expect(back).not.toHaveBeenCalled()
  pass(10)
  noteAnswer(performance.now())
  noteAnswer(performance.now())
  expect(back).toHaveBeenCalledTimes(1)

  // One service stays away, and others answer each second.
  for (let second = 0; second < 60; second++) {
    noteLoss()
    pass(1000)
    noteAnswer(performance.now())
  }
  expect(back.mock.calls.length).toBeLessThan(8)
})
