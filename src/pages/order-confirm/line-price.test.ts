/*
 * Checks the unit price and tag of an order line, and then the warnings about prices that have
 * risen. For the warnings, prices are saved under a cart's key or `noCartKey`, read back with
 * `seenPrices`, and compared with the current lines by `findRisenPrices`. The saved prices are
 * shared by the tests, so the later ones save their own price for the line before they compare.
 */
import { expect, test } from 'vitest'
import type { CheckoutLine } from '@/api/checkout'
import { noCartKey, forgetSeenPrices, saveSeenPrices, seenPrices } from '@/shop/payment/seen-prices'
import { unitPriceAndTagOf, findRisenPrices } from './line-price'

// Each row overrides a normal price of 100. With a promotion at 80, a member price of 90 loses and
// the promotion's tag stays, while 70 wins and the tag becomes `true`. A price of 0 or null counts
// as missing, except for the prize, whose normal price is 0 as well.
test.each([
  ['a pre-sale', { presell: { presellPrice: 50, hermesSubType: 1901, deposit: 5 }, vipPrice: 40 }, 50, false],
  ['a member’s price', { useVipPrice: 1, vipPrice: 90 }, 90, true],
  ['the lower of both', { mainHermesId: 1, mainHermesPriceTag: '秒杀价', hermesPrice: 80, vipPrice: 90 }, 80, '秒杀价'],
  ['the lower of both', { mainHermesId: 1, mainHermesPriceTag: '秒杀价', hermesPrice: 80, vipPrice: 70 }, 70, true],
  ['a promotion without a price', { mainHermesId: 1, hermesPrice: 0, vipPrice: null }, 100, false],
  ['a promotion without a members’ price', { mainHermesId: 1, hermesPrice: 80, vipPrice: 0 }, 80, false],
  ['an ordinary price', { vipPrice: null }, 100, false],
  ['a prize', { salePrice: 0, vipPrice: 0 }, 0, false],
])('the checkout shows the right price and tag for %s', (_, line, price, tag) => {
  expect(unitPriceAndTagOf({ salePrice: 100, ...line })).toEqual({ price, tag })
})

test('goods that cost more than the shopper has seen are shown with both prices, and only once', () => {
  const createLine = (itemId: number, mpName: string, salePrice: number, more = {}) =>
    ({ itemId, mpName, salePrice, storeId: 1, storeMpId: itemId, picUrl: '', num: 1, ...more }) as CheckoutLine
  const [fruit, pan, milk] = [createLine(1, '凤梨', 35), createLine(2, '平底锅', 50), createLine(3, '牛奶', 10)]
  const now = [
    fruit,
    pan,
    milk,
    createLine(4, '牛仔裤', 89),
    createLine(5, '赠品', 5),
    createLine(6, '苹果', 9, { num: 2 }),
    createLine(7, '衬衫', 9),
  ]
  // Only the fruit may be reported from this cart. The milk costs the same, item 4 fell from 99 to
  // 89, item 5 has no saved price, and item 6 was saved with another quantity. The fruit's
  // `itemId` is a text here but a number in the line, and must still match.
  saveSeenPrices('cart', [
    [{ ...fruit, itemId: '1' }, 29.9],
    [milk, 10],
    [createLine(4, '', 0), 99],
    [createLine(6, '', 0), 8],
    // The shopper has chosen another colour since the earlier price was saved, so the prices aren't compared.
    [{ ...createLine(7, '', 0), storeMpId: 8 }, 1],
  ])
  saveSeenPrices('another cart', [[pan, 40]])
  // The cart was opened again with a higher price. The shopper hasn't been informed of the increase yet.
  saveSeenPrices('another cart', [[pan, 50]])
  // Reads the saved prices anew at each call, so that the last check sees what was forgotten.
  const findRisen = () => findRisenPrices(now, seenPrices(false))
  expect(findRisen().map(({ text }) => text)).toEqual(['凤梨由¥29.90变为¥35.00', '平底锅由¥40.00变为¥50.00'])
  expect(findRisenPrices(now, seenPrices(true))).toEqual([])
  saveSeenPrices(noCartKey, [[{ storeMpId: 1, num: 1 }, 30]])
  // The price was saved without an `itemId`, so the line is found only by the second key that
  // `findRisenPrices` tries.
  expect(findRisenPrices([fruit], seenPrices(true))).toMatchObject([{ text: '凤梨由¥30.00变为¥35.00' }])
  forgetSeenPrices(findRisen().map(({ key }) => key))
  expect(findRisen()).toEqual([])
})

test.each([
  ['is still free', { salePrice: 119, hermesPrice: 0 }, false],
  ['costs something by now', { salePrice: 119, hermesPrice: 9.9 }, true],
  ['is no trial any more', { salePrice: 119 }, true],
])(
  'the checkout warns of a higher price only if a free trial now costs money: a trial that %s',
  (_, prices, isDearer) => {
    // With a `hermesPrice` of 0, the unit price falls back to 119, which looks like a rise from 0.
    // Only the check for free goods prevents the warning, and it needs an explicit 0, not a
    // missing price.
    const trial = { storeMpId: 1, num: 1, mainHermesId: 2500001, ...prices }
    saveSeenPrices(noCartKey, [[trial, 0]])
    expect(findRisenPrices([trial as CheckoutLine], seenPrices(true))).toHaveLength(Number(isDearer))
  },
)

test.each([
  ['as the page said', 26.8, false],
  ['with its egg', 29.8, false],
  ['more than both', 30.8, true],
])(
  'the checkout warns of a higher price only if a dish costs more than its old price with extras: %s',
  (_, salePrice, isDearer) => {
    // The extra costs 3, so 26.80 + 3 = 29.80 counts as the same dish with its egg, while 30.80
    // matches neither sum and is reported.
    const dish = { storeMpId: 1, num: 1, salePrice, ingredientList: [{ groupId: 1, floatPrice: 3, num: 1 }] }
    saveSeenPrices(noCartKey, [[dish, 26.8]])
    expect(findRisenPrices([dish as CheckoutLine], seenPrices(true))).toHaveLength(Number(isDearer))
  },
)
