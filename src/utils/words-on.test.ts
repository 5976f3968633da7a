/*
 * Checks that words contrast with their ground, and that a card without a ground gets no style.
 */
import { expect, test } from 'vitest'
import { chosenCard, wordsOn } from './words-on'

test.each([
  ['#ffffff', '#262626'],
  ['#ffd400', '#262626'],
  ['rgba(0, 0, 0, 0.1)', '#262626'],
  ['var(--bg-content-c)', '#262626'],
  ['linear-gradient(90deg, #ff774d, #ff0000)', '#fff'],
  ['#262626', '#fff'],
  ['#d8150b', '#fff'],
])('our words on %s are %s', (ground, words) => expect(wordsOn(ground)).toBe(words))

test('by night dark words turn light with their ground', () => {
  // The light ground gets "#262626" from `wordsOn`, and `chosenInk` makes it a variable.
  expect(chosenCard('#fff8dc').color).toBe('var(--c26)')
  expect(chosenCard('')).toEqual({})
})
