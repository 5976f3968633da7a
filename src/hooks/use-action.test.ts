/*
 * Holds an action open by a promise that the test rejects by hand, so that a second tap falls into
 * the time while it runs.
 */
import { expect, it, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { useAction } from './use-action'

it('useAction ignores a second tap while the action runs, and accepts the next one after a failure', async () => {
  let fail!: (error: Error) => void
  const pay = vi.fn(() => new Promise((_, reject) => (fail = reject)))
  const { run, isBusy } = useAction(pay)

  const first = run()
  await run()
  expect([pay.mock.calls.length, isBusy.value]).toEqual([1, true])

  fail(new PhoneError('request:fail'))
  // Resolves in spite of the failure, since `run` catches the error, shows it and clears `isBusy`.
  await first
  void run()
  expect(pay).toHaveBeenCalledTimes(2)
})
