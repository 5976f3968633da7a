/*
 * Replaces `nextFrame` with a queue that the test empties by hand, so the rows can be checked
 * after each single frame.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useGradualRows } from './use-gradual-rows'

const frames = vi.hoisted(() => [] as (() => void)[])
vi.mock('@/kit/next-task', () => ({ nextFrame: () => new Promise<void>((draw) => frames.push(draw)) }))
async function drawFrame() {
  for (const draw of frames.splice(0)) draw()
  // Lets the effect resume and queue its next frame before the rows are checked.
  await new Promise((done) => setTimeout(done))
}

test('adds one row in each frame, also after all rows were replaced', async () => {
  const all = ref(['a', 'b', 'c', 'd'])
  const rows = effectScope().run(() => useGradualRows(() => all.value, 2))!
  expect(rows.value).toEqual(['a', 'b'])
  await drawFrame()
  expect(rows.value).toEqual(['a', 'b', 'c'])
  await drawFrame()
  await drawFrame()
  expect(rows.value).toEqual(all.value)

  all.value = []
  // The effect has to see the empty list, which lowers the count from 4 to 2. Otherwise all four
  // new rows would show at once.
  await nextTick()
  all.value = ['e', 'f', 'g', 'h']
  await nextTick()
  expect(rows.value).toEqual(['e', 'f'])
  await drawFrame()
  expect(rows.value).toEqual(['e', 'f', 'g'])
})
