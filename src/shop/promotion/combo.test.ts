import { expect, test } from 'vitest'
import type { Combo, ComboGoods } from '@/api/product'
import { comboAmount, comboParts, isComboSoldOut, packageHermesOf } from './combo'

const goods = (storeMpId: number, hermesPrice: number, more: Partial<ComboGoods> = {}): ComboGoods => ({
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
const combo = (hermesSubType: number, productList: ComboGoods[], main = {}): Combo => ({
  hermesId: 7,
  hermesSubType,
  num: productList.length + 1,
  totalPrice: 143.89,
  stockNum: 9,
  mainProductInfo: goods(1, 109.65, main),
  productList,
})
const [fixed, free] = [1101, 1102]

test('the amount of a combo is right to the cent, for one set and for several', () => {
  const parts = [goods(2, 23.92, { level: 1 }), goods(3, 0.1, { level: 1 }), goods(4, 0.2, { level: 2 })]
  const chosen = [
    { storeMpId: '3', num: 1 },
    { storeMpId: 4, num: 1 },
  ]
  const own = combo(free, parts)
  expect(comboAmount(own, comboParts(own, chosen, 1), 1)).toBe(109.95)
  expect(comboAmount(own, comboParts(own, [{ storeMpId: 2, num: 3 }], 3), 3)).toBe(544.23)
  const whole = combo(fixed, parts)
  expect(comboAmount(whole, comboParts(whole, [], 3), 3)).toBe(431.67)
})

test('the parts chosen earlier for a combo are restored as far as they are in stock', () => {
  const own = combo(free, [
    goods(2, 5, { level: 1, stockNum: 7 }),
    goods(3, 5, { level: 1, stockNum: 0 }),
    goods(4, 5, { level: 2, stockNum: 2 }),
    goods(5, 5, { level: 2, stockNum: undefined }),
  ])
  const before = [4, 3, 99, 2, 5].map((storeMpId) => ({ storeMpId, num: 5 }))
  expect(comboParts(own, before, 3)).toEqual([
    { groupLevel: 1, storeMpId: 2, num: 2 },
    { groupLevel: 2, storeMpId: 5, num: 5 },
  ])
  expect(comboParts(own, before, 1).map(({ storeMpId, num }) => [storeMpId, num])).toEqual([
    [4, 2],
    [2, 5],
    [5, 5],
  ])
})

test('the cart receives the groups of a combo in their own order, not in that of the taps', () => {
  const own = combo(free, [
    goods(5, 1, { level: 10 }),
    goods(4, 1, { level: 2 }),
    goods(3, 1, { level: 2 }),
    goods(2, 1, { level: 1 }),
  ])
  const parts = comboParts(
    own,
    [5, 3, 4].map((storeMpId) => ({ storeMpId, num: storeMpId })),
    1,
  )
  expect(packageHermesOf(own, parts)).toEqual({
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
  ['main product', combo(free, [], { stockNum: 0 }), 1, true],
  ['main product for so many sets', combo(free, [], { stockNum: 2 }), 3, true],
  ['part of a fixed combo', combo(fixed, [goods(2, 1, { stockNum: 0 })]), 1, true],
  ['part of which each set has two', combo(fixed, [goods(2, 1, { num: 2, stockNum: 3 })]), 2, true],
  ['part that nobody has to choose', combo(free, [goods(2, 1, { stockNum: 0 })]), 1, false],
])('a combo is sold out if a product that it needs is: %s', (_, own, sets, isSoldOut) => {
  expect(isComboSoldOut(own, sets)).toBe(isSoldOut)
})
