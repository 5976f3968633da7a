/*
 * Checks that a nested `askQuietly` restores the earlier state when it ends, instead of switching
 * quiet off.
 */
import { expect, test } from 'vitest'
import { askQuietly, isAskedQuietly } from './quietly'

test('what is asked quietly stays quiet after another quiet question within it, and nothing else does', () => {
  const heard = askQuietly(() => [askQuietly(isAskedQuietly), isAskedQuietly()])
  expect([...heard, isAskedQuietly()]).toEqual([true, true, false])
})
