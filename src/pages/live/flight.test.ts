/*
 * Checks the flight path from both sides of the cart, because a curve from the right is computed
 * backwards and then reversed.
 */
import { expect, test } from 'vitest'
import { flightPathTo } from './flight'

test.each([
  ['left', { x: 40, y: 500 }, 28],
  ['right', { x: 380, y: 500 }, 29],
])(
  'the ball that flies into the cart from the %s starts at the finger, rises, and lands at the cart',
  (_, finger, moves) => {
    const cart = { x: 250, y: 400 }
    const path = flightPathTo(cart, finger)
    expect(path).toHaveLength(1 + moves)
    expect(path[0]).toEqual(finger)
    const last = path.at(-1)!
    // The path stops just short of the cart: about 12 units away from the left, 20 from the right.
    expect(Math.hypot(last.x - cart.x, last.y - cart.y)).toBeLessThan(30)
    expect(Math.min(...path.map(({ y }) => y))).toBeLessThan(cart.y - 20)
  },
)
