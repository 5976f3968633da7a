import { expect, test } from 'vitest'
import type { CartItem } from '@/api/cart'
import type { CheckoutLine } from '@/api/checkout'
import { linePrice, risenPrices } from './line-price'

test.each([
  ['a pre-sale', { presell: { presellPrice: 50, hermesSubType: 1901, deposit: 5 }, vipPrice: 40 }, 50, false],
  ['a member’s price', { useVipPrice: 1, vipPrice: 90 }, 90, true],
  ['the lower of both', { mainHermesId: 1, mainHermesPriceTag: '秒杀价', hermesPrice: 80, vipPrice: 90 }, 80, '秒杀价'],
  ['the lower of both', { mainHermesId: 1, mainHermesPriceTag: '秒杀价', hermesPrice: 80, vipPrice: 70 }, 70, true],
  ['a promotion without a price', { mainHermesId: 1, hermesPrice: 0, vipPrice: null }, 100, false],
  ['an ordinary price', { vipPrice: null }, 100, false],
])('%s', (_, line, price, tag) => {
  expect(linePrice({ salePrice: 100, ...line })).toEqual({ price, tag })
})

test('what has got dearer since the cart showed it is told in figures, and nothing else', () => {
  const line = (itemId: number, mpName: string, salePrice: number, more = {}) =>
    ({ itemId, mpName, salePrice, storeId: 1, storeMpId: itemId, picUrl: '', num: 1, ...more }) as CheckoutLine
  const shown = [
    { itemId: '1', storeMpId: '1', price: 29.9 },
    { itemId: '2', storeMpId: '2', price: 50, hermesPrice: 40 },
    { itemId: '3', storeMpId: '3', price: 10 },
    { itemId: '4', storeMpId: '4', price: 99 },
    // Another colour was chosen since.
    { itemId: '6', storeMpId: '7', price: 1 },
  ] as CartItem[]
  const now = [
    line(1, '凤梨', 35),
    line(2, '平底锅', 50),
    line(3, '牛奶', 10),
    line(4, '牛仔裤', 89),
    line(5, '赠品', 5),
    line(6, '衬衫', 9),
  ]
  expect(risenPrices(now, shown)).toEqual(['凤梨由¥29.90变为¥35.00', '平底锅由¥40.00变为¥50.00'])
})
