/*
 * Checks three later lists against ids taken once beforehand.
 */
import { expect, test } from 'vitest'
import { byLatestRow } from './has-arrived'

test('of what comes latest first, an older row that moves up is no new one, and neither is what others add', async () => {
  let ids = [4, 3]
  const { before, find } = byLatestRow(
    async () => ids.map((id) => ({ id })),
    ({ id }) => id !== 6,
  )
  const known = await before()
  const found = []
  // Each list lacks 4 or 3, so only rows above the remaining one count: none, 6, then 6 and 5.
  for (ids of [
    [3, 2],
    [6, 3],
    [6, 5, 4],
  ])
    found.push(await find(known))
  expect(found).toEqual([undefined, undefined, { id: 5 }])
})
