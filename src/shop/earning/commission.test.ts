/*
 * Checks the commission for one piece as a table: each row holds a rate, the price fields and the
 * amount expected in yuan.
 */
import { expect, test } from 'vitest'
import { commissionOf } from './commission'

// With points, 5 % of the 16 yuan paid in money is 80 cents. In the last row, 1 % of 80 cents is
// 0.8 cents, which gives 0.
test.each([
  ['a share of the price, rounded as it is credited', { primarySaleCom: 5 }, { salePriceWithTax: 19.9 }, 1],
  [
    'the first price that is told',
    { primarySaleCom: 10 },
    { productPriceSale: 0, hermesPrice: 8, salePriceWithTax: 9 },
    0.8,
  ],
  ['a fixed amount, whatever the price', { primarySaleCom: 2.5, comCalcType: 1 }, { salePriceWithTax: 100 }, 2.5],
  [
    'only of the money that is paid beside points',
    { primarySaleCom: 5 },
    { salePriceWithTax: 68, pointPriceVO: { point: 1250, amount: 16 } },
    0.8,
  ],
  ['nothing that could be told without a price', { primarySaleCom: 5 }, {}, undefined],
  ['nothing below a cent', { primarySaleCom: 1 }, { salePriceWithTax: 0.8 }, 0],
])('the commission is %s', (_, rate, goods, amount) => expect(commissionOf(rate, goods)).toBe(amount))
