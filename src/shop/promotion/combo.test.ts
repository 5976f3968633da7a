/*
 * Checks the calculations for combos: amount, restored parts, cart data and whether a combo is
 * sold out. Most tests pass the shopper's choice through `partsPerSet` first, whose result
 * `comboAmount` and `packageHermesOf` take as input. The helpers create goods with a stock of 9
 * and one piece per set, so each test names only what differs.
 */
import { expect, test } from 'vitest'
import type { Combo, ComboGoods } from '@/api/product'
import { comboAmount, partsPerSet, isComboSoldOut, packageHermesOf } from './combo'

const createGoods = (storeMpId: number, hermesPrice: number, more: Partial<ComboGoods> = {}): ComboGoods => ({
  storeMpId,
  mpId: storeMpId,
  chineseName: `第${storeMpId}件`,
  mainPictureUrl: '',
  hermesPrice,
  salePriceWithTax: hermesPrice,
  num: 1,
  stockNum: 9,
  ...more,
})
const createCombo = (hermesSubType: number, productList: ComboGoods[], main = {}): Combo => ({
  hermesId: 7,
  hermesSubType,
  num: productList.length + 1,
  totalPrice: 143.89,
  stockNum: 9,
  mainProductInfo: createGoods(1, 109.65, main),
  productList,
})
/**
 * Subtypes of a combo: in a fixed one the parts are given, in a flexible one the shopper chooses
 * them.
 */
const [fixed, flexible] = [1101, 1102]

test('the amount of a combo is right to the cent, for one set and for several', () => {
  const parts = [
    createGoods(2, 23.92, { level: 1 }),
    createGoods(3, 0.1, { level: 1 }),
    createGoods(4, 0.2, { level: 2 }),
  ]
  // The id '3' is a text on purpose: it must still match the number 3 of the goods.
  const chosen = [
    { storeMpId: '3', num: 1 },
    { storeMpId: 4, num: 1 },
  ]
  const combo = createCombo(flexible, parts)
  expect(comboAmount(combo, partsPerSet(combo, chosen, 1), 1)).toBe(109.95)
  // Three pieces per set make 9 pieces in 3 sets: 3 × 109.65 + 9 × 23.92 = 544.23.
  expect(comboAmount(combo, partsPerSet(combo, [{ storeMpId: 2, num: 3 }], 3), 3)).toBe(544.23)
  const fixedCombo = createCombo(fixed, parts)
  // A fixed combo costs its `totalPrice` per set, not the sum of its goods: 3 × 143.89 = 431.67.
  expect(comboAmount(fixedCombo, partsPerSet(fixedCombo, [], 3), 3)).toBe(431.67)
})

test('the parts chosen earlier for a combo are restored as far as they are in stock', () => {
  const combo = createCombo(flexible, [
    createGoods(2, 5, { level: 1, stockNum: 7 }),
    createGoods(3, 5, { level: 1, stockNum: 0 }),
    createGoods(4, 5, { level: 2, stockNum: 2 }),
    createGoods(5, 5, { level: 2, stockNum: undefined }),
  ])
  const earlierParts = [4, 3, 99, 2, 5].map((storeMpId) => ({ storeMpId, num: 5 }))
  // The stock is shared among 3 sets: 7 pieces of part 2 allow 2 per set, while 2 pieces of part 4
  // allow none, so it is dropped. Part 5 has no known stock and keeps its 5. The unknown id 99 is
  // ignored.
  expect(partsPerSet(combo, earlierParts, 3)).toEqual([
    { groupLevel: 1, storeMpId: 2, num: 2 },
    { groupLevel: 2, storeMpId: 5, num: 5 },
  ])
  expect(partsPerSet(combo, earlierParts, 1).map(({ storeMpId, num }) => [storeMpId, num])).toEqual([
    [4, 2],
    [2, 5],
    [5, 5],
  ])
})

test('the cart receives the groups of a combo in their own order, not in that of the taps', () => {
  const combo = createCombo(flexible, [
    createGoods(5, 1, { level: 10 }),
    createGoods(4, 1, { level: 2 }),
    createGoods(3, 1, { level: 2 }),
    createGoods(2, 1, { level: 1 }),
  ])
  const parts = partsPerSet(
    combo,
    [5, 3, 4].map((storeMpId) => ({ storeMpId, num: storeMpId })),
    1,
  )
  // Levels are sorted as numbers, since as texts '10' would come before '2'. Within a level, the
  // order of `productList` counts, so 4 precedes 3. Level 1 has no chosen part and gets no group.
  expect(packageHermesOf(combo, parts)).toEqual({
    hermesId: 7,
    groupList: [
      {
        level: '2',
        packageList: [
          { storeMpId: 4, num: 4 },
          { storeMpId: 3, num: 3 },
        ],
      },
      { level: '10', packageList: [{ storeMpId: 5, num: 5 }] },
    ],
  })
})

test.each([
  ['main product', createCombo(flexible, [], { stockNum: 0 }), 1, true],
  ['main product for so many sets', createCombo(flexible, [], { stockNum: 2 }), 3, true],
  ['part of a fixed combo', createCombo(fixed, [createGoods(2, 1, { stockNum: 0 })]), 1, true],
  ['part of which each set has two', createCombo(fixed, [createGoods(2, 1, { num: 2, stockNum: 3 })]), 2, true],
  ['part that nobody has to choose', createCombo(flexible, [createGoods(2, 1, { stockNum: 0 })]), 1, false],
])('a combo is sold out if a product that it needs is: %s', (_, combo, sets, isSoldOut) => {
  expect(isComboSoldOut(combo, sets)).toBe(isSoldOut)
})
