// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { member, newShopper } from '../testing'
import { day, moveClock } from '../world'

const guest = newShopper()
// The test moves the clock and leaves visits behind, so the world is reset beforehand.
beforeEach(() => guest.post('/sandbox/control/reset'))

it('each game rewards one visit a day', async () => {
  const shopper = await member()
  const isRewarded = async (type: number | '') =>
    (await shopper.post('/membra-web/frontapi/game/reward/add', { type })).code === '0'
  // The order matters: the second claim fails because of the first. An empty type becomes 0, which
  // is no game.
  for (const [type, expected] of [
    [1, true],
    [1, false],
    [2, true],
    ['', false],
  ] as const)
    expect(await isRewarded(type)).toBe(expected)
  moveClock(day)
  expect(await isRewarded(1)).toBe(true)
})
