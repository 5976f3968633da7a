/*
 * Checks the layout that `planMaterialPoster` returns, without drawing it. An item's position may
 * depend on the box of the item before it, so `positionItems` replays the plan in order, and the
 * resulting boxes are tested for size and overlap. Other tests read only the texts of the plan.
 */
import { expect, test } from 'vitest'
import type { PosterBox, PosterItem } from '@/utils/picture'
import { planMaterialPoster, posterWidth } from './material-poster'

const sharer = { picture: 'face', name: '小满', words: '推荐给你' }
const product = { text: '一句很长的推荐语', price: '89.00' }

/** Returns the position of each item on the poster, if every text takes as many lines as it may. */
function positionItems(items: PosterItem[]) {
  let previous: PosterBox = { sx: 0, sy: 0, ex: 0, ey: 0 }
  return items.map((item) => {
    // `callBack` gets the previous box, and what it returns overrides the item's own values, so
    // the items have to be visited in order.
    const { x = 0, y = 0, w = 0, h, ...rest } = { ...item, ...item.callBack?.(previous, {}) }
    // A text without a height of its own takes line height × lines: 22 by default, 60 for two
    // lines of 30.
    const lines = rest.type === 'text' ? (rest.line?.height ?? 22) * (rest.line?.num ?? 1) : 0
    previous = { sx: x, sy: y, ex: x + w, ey: y + (h ?? lines) }
    return { item, ...previous }
  })
}

/** Minimum space around the QR code, in the units of the poster's plan. Phones can't read the code without it. */
const quietZone = 8
const doOverlap = (one: PosterBox & { item: PosterItem }, other: PosterBox & { item: PosterItem }) => {
  // Boxes that merely touch don't overlap, but the code needs its space: at a distance of 5, −5 >
  // −8 counts as an overlap, while a distance of 8 passes.
  const gap = [one, other].some(({ item }) => item.type === 'image' && item.src === 'code') ? quietZone : 0
  return (
    Math.min(one.ex, other.ex) - Math.max(one.sx, other.sx) > -gap &&
    Math.min(one.ey, other.ey) - Math.max(one.sy, other.sy) > -gap
  )
}

test.each([
  [1, 960],
  [2, 640],
  [3, 760],
  [4, 1160],
  [5, 860],
])('a poster with %i pictures is %i high, and nothing on it overlaps', (count, height) => {
  const pictures = Array.from({ length: count }, (_, index) => `picture ${index}`)
  const poster = planMaterialPoster({ pictures, sharer, product, code: 'code' })
  expect(poster.height).toBe(height)

  const boxes = positionItems(poster.items)
  for (const { ex, ey } of boxes) expect(ex <= posterWidth && ey <= height).toBe(true)
  const images = boxes.filter(({ item }) => item.type === 'image')
  // Without this count, an image missing from the plan would pass the overlap check.
  expect(images).toHaveLength(count + 3)
  expect(images.filter((one) => images.some((other) => other !== one && doOverlap(one, other)))).toEqual([])
  const productText = boxes.find(({ item }) => item.type === 'text' && item.text === product.text)!
  expect(images.filter((image) => doOverlap(image, productText))).toEqual([])
})

test('a poster leaves out the sharer, the price and the QR code if they are missing', () => {
  // Blank texts count as left out.
  const textsOf = (items: PosterItem[]) => items.flatMap((item) => (item.type === 'text' ? item.text.trim() || [] : []))
  expect(textsOf(planMaterialPoster({ pictures: ['one'], product: { text: '' } }).items)).toEqual(['Lumeno'])
  expect(textsOf(planMaterialPoster({ pictures: ['one'], code: 'code' }).items).slice(1)).toEqual([
    expect.stringContaining('健康生活'),
    '长按识别太阳码',
  ])
})

test.each([
  [89, ['¥', '89.00']],
  ['50积分+9.9元', ['50积分+9.9元']],
])('a poster shows the price %s as the product page does', (price, texts) => {
  const { items } = planMaterialPoster({ pictures: ['one'], product: { text: '好', price } })
  // The price is expected in the last texts: a number gets a separate ¥ and two decimals, while a
  // text with points stays whole.
  expect(items.flatMap((item) => (item.type === 'text' ? item.text : [])).slice(-texts.length)).toEqual(texts)
})
