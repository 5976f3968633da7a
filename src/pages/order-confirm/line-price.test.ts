import { expect, test } from 'vitest'
import { linePrice } from './line-price'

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
