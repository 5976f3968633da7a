import { expect, it, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { useAction, useRowAction } from './use-action'

it('useAction ignores a second tap while the action runs, and accepts the next one after a failure', async () => {
  let fail!: (error: Error) => void
  const pay = vi.fn(() => new Promise((_, reject) => (fail = reject)))
  const { run, isBusy } = useAction(pay)

  const first = run()
  await run()
  expect([pay.mock.calls.length, isBusy.value]).toEqual([1, true])

  fail(new PhoneError('request:fail'))
  await first
  void run()
  expect(pay).toHaveBeenCalledTimes(2)
})

it('a button in one row doesn’t wait for another row’s', async () => {
  const finishReminders: (() => void)[] = []
  const remind = vi.fn<(row: { id: number }) => Promise<void>>(
    () => new Promise((resolve) => finishReminders.push(resolve)),
  )
  const { run, isBusy } = useRowAction(({ id }) => id, remind)

  const first = run({ id: 1 })
  void run({ id: 2 })
  await run({ id: 1 }) // second tap on a row whose first request is still running
  expect(remind.mock.calls.map(([{ id }]) => id)).toEqual([1, 2])

  finishReminders[0]()
  await first
  expect([1, 2].map((id) => isBusy({ id }))).toEqual([false, true])
})
