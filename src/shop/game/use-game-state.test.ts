/*
 * Checks how a game's state recovers from responses that are late, lost or incomplete. `server`
 * holds the true totals. The actions' responses never contain `eggs`, so its presence in the state
 * shows that all totals were loaded again.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { useGameState } from './use-game-state'

let server: { feed: number; eggs: number }
beforeEach(() => void (server = { feed: 100, eggs: 1 }))
const createState = () => useGameState(async () => ({ data: { ...server } }), vi.fn())

test('if responses of a game arrive in the wrong order, all its totals are loaded again', async () => {
  const { state, runAction } = createState()
  const respond: ((totals: { feed: number }) => void)[] = []
  const claim = () => runAction(() => new Promise((resolve) => respond.push(resolve)))
  const claims = [claim(), claim()]
  server.feed = 120
  respond[1]({ feed: 120 })
  await claims[1]
  expect(state).toEqual({ feed: 120 })
  // This answers turn 1 after turn 2 was shown, so 110 is discarded and a reload brings 120.
  respond[0]({ feed: 110 })
  await claims[0]
  expect(state).toEqual({ feed: 120, eggs: 1 })
})

test('after a lost response, a game loads its totals again', async () => {
  const { state, runAction } = createState()
  const feeding = runAction(async () => {
    server.feed = 50
    throw new PhoneError('request:fail', 0)
  })
  await expect(feeding).rejects.toThrow('request:fail')
  // `runAction` rethrows without waiting for the reload, which needs this flush to finish.
  await flushPromises()
  expect(state).toEqual({ feed: 50, eggs: 1 })
})

// `null` is treated like `{}`, which has no values, and an undefined total counts as missing.
test.each([null, {}, { feed: undefined }])(
  'a game loads the totals that a response leaves out: %j',
  async (response) => {
    const { state, runAction } = createState()
    await runAction(async () => response)
    expect(state).toEqual({ feed: 100, eggs: 1 })
  },
)
