import { expect, test } from 'vitest'
import { useGameState } from './use-game-state'

/** Answers when the test says so. */
function later<T>() {
  let answer!: (value: T) => void
  const promise = new Promise<T>((resolve) => (answer = resolve))
  return { promise, answer }
}

test('totals that a later question has overtaken are not shown: the server is asked for all', async () => {
  const server = { feed: 100, eggs: 1 }
  const { state, take, refresh } = useGameState(async () => ({ data: { ...server } }))
  await refresh()
  expect(state).toEqual({ feed: 100, eggs: 1 })

  const [first, second] = [later<{ feed: number }>(), later<{ feed: number }>()]
  const taken = [take(() => first.promise), take(() => second.promise)]
  server.feed = 120
  second.answer({ feed: 120 })
  await taken[1]
  expect(state.feed).toBe(120)
  first.answer({ feed: 110 })
  await taken[0]
  expect(state).toEqual({ feed: 120, eggs: 1 })
})
