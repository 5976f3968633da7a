/*
 * Checks how prices are formatted, which of a product's prices are shown, and which are reported
 * for its poster. `mPrice` and `mGoodsPointPrice` are tested for the text of a single price,
 * `mGoodsPrice` for its choice among several. That choice has two results, the line on the page
 * and the `money` event, and they follow different rules, so each has its own table.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import mGoodsPointPrice from './mGoodsPointPrice.vue'
import mGoodsPrice from './mGoodsPrice.vue'
import mPrice from './mPrice.vue'

// An empty, null, undefined or NaN price shows "--", while 0 is a real price. The number 1.005 is
// stored slightly below its written value, so plain `toFixed(2)` would give 1.00 instead of 1.01.
// The subtraction 0.3 - 0.1 - 0.2 leaves a tiny negative number, which must not show as "-¥0.00".
test.each([
  [{ price: 12 }, '¥12.00'],
  [{ price: 0 }, '¥0.00'],
  [{ price: '' }, '¥--'],
  [{ price: null }, '¥--'],
  [{ price: undefined }, '¥--'],
  [{ price: Number.NaN }, '¥--'],
  [{ price: 9.999 }, '¥10.00'],
  [{ price: 1.005 }, '¥1.01'],
  [{ price: -5.5 }, '-¥5.50'],
  [{ price: 0.3 - 0.1 - 0.2 }, '¥0.00'],
  [{ price: 7.6, decimalDigits: 0 }, '¥8'],
  [{ price: '1234567.8', thousands: true }, '¥1,234,567.80'],
  [{ price: 5, position: 'after', symbol: '元' }, '5.00元'],
  [{ price: 5, position: 'after', needSymbol: false }, '5.00'],
  [{ price: 30, leftText: '-' }, '-¥30.00'],
  [{ price: 19.9, rightText: '起' }, '¥19.90 起'],
] as const)('a price with %o is shown and read aloud as %s', (props, text) => {
  const price = mount(mPrice, { props })
  expect(price.text()).toBe(text)
  // The label must carry the sign, symbol and side texts too, since a screen reader reads it in
  // place of the content.
  expect(price.attributes('aria-label')).toBe(text)
})

// An amount that isn't a number, such as "--", is passed on as it is, while "5" gets two decimals.
test.each([
  [{ point: 500 }, '500积分'],
  [{ point: 500, price: '5' }, '500积分+5.00元'],
  [{ point: 500, price: '--' }, '500积分+--元'],
])('a price in points with %o is shown and read aloud as %s', (props, text) => {
  const price = mount(mGoodsPointPrice, { props })
  expect(price.text()).toBe(text)
  expect(price.attributes('aria-label')).toBe(text)
})

/**
 * Switches on the optional parts of the line. Cases with `{}` instead show what remains without
 * them.
 */
const all = { hermesPrice: true, hermesTag: true, showLinePrice: true }

// Beside the main price stands the lower of the promotion and member prices: with 15 and 12 it is
// the member price, with 10 and 12 the promotion. A member price of 20 beside a main price of 20
// is left out. Without `productPriceSale`, the promotion itself becomes the main price. A
// promotion price of 0 is ignored, except with `hermesType` 2500. With types 2100 and 1900, even a
// lower member price isn't shown.
test.each([
  ['no price', {}, all, ''],
  ['the ordinary price', { salePriceWithTax: 128 }, all, '¥128.00'],
  ['0 is a price', { productPriceSale: 0, hermesPrice: 9 }, {}, '¥0.00'],
  ['a member price', { salePriceWithTax: 20, memberPrice: 18.5, marketPrice: 30 }, all, '¥20.00 ¥18.50 会员价 ¥30.00'],
  [
    'prices of 0 beside the main one',
    { productPriceSale: 20, hermesPrice: 0, memberPrice: 0, salePriceWithTax: 20, marketPrice: 30 },
    all,
    '¥20.00 ¥30.00',
  ],
  ['a promotion without a price', { hermesPrice: 0, salePriceWithTax: 20 }, all, '¥20.00'],
  ['what can be tried for nothing', { productPriceSale: 20, hermesPrice: 0, hermesType: 2500 }, all, '¥20.00 ¥0.00'],
  ['a member price that is no lower', { salePriceWithTax: 20, memberPrice: 20 }, all, '¥20.00'],
  [
    'a member price below the promotion',
    { productPriceSale: 20, hermesPrice: 15, memberPrice: 12, salePriceWithTax: 20, hermesPriceTag: '秒杀' },
    all,
    '¥20.00 ¥12.00 会员价',
  ],
  [
    'a promotion below the member price',
    { productPriceSale: 20, hermesPrice: 10, memberPrice: 12, salePriceWithTax: 20, hermesPriceTag: '秒杀' },
    all,
    '¥20.00 ¥10.00 秒杀',
  ],
  ['the promotion as the main price', { hermesPrice: 10, salePriceWithTax: 20, marketPrice: 30 }, all, '¥10.00'],
  [
    'a group purchase',
    { hermesType: 2100, hermesPrice: 10, memberPrice: 5, hermesPriceTag: '团购价' },
    all,
    '¥10.00 团购价',
  ],
  ['a presale', { hermesType: 1900, salePriceWithTax: 10, memberPrice: 5 }, all, '¥10.00'],
  ['nothing but the main price wanted', { salePriceWithTax: 20, memberPrice: 18, marketPrice: 30 }, {}, '¥20.00'],
  [
    'the main price not wanted',
    { salePriceWithTax: 20, memberPrice: 18 },
    { ...all, hideRedPrice: 1 },
    '¥18.00 会员价',
  ],
  ['points', { pointPriceVO: { point: 500, amount: 0 }, salePriceWithTax: 20 }, {}, '500积分'],
  ['no points', { pointPriceVO: { point: 0, amount: 0 }, salePriceWithTax: 20 }, {}, '¥20.00'],
  [
    'points and cash',
    { pointPriceVO: { point: 500, amount: 9.9 }, salePriceWithTax: 20 },
    all,
    '500积分+9.90元 ¥20.00',
  ],
])('goods show the right prices: %s', (_, priceItem, templateVariable, text) => {
  const line = mount(mGoodsPrice, { props: { priceItem, templateVariable } })
  // Joins the children with spaces so that neighbouring prices can be told apart. An empty line
  // gives an empty string.
  expect([...line.element.children].map((child) => child.textContent.trim()).join(' ')).toBe(text)
})

test('the price of chosen extras is added to all prices of the goods, to the cent', () => {
  const priceItem = { salePriceWithTax: 20.1, memberPrice: 10.1, marketPrice: 30.1 }
  // The 0.2 goes onto the main, member and market prices alike, for example 10.1 + 0.2 = ¥10.30.
  // `text()` puts no space between the children, unlike the joined text in the table above.
  const line = mount(mGoodsPrice, { props: { priceItem, templateVariable: all, externalPrice: 0.2 } })
  expect(line.text()).toBe('¥20.30¥10.30 会员价¥30.30')
})

// The poster gets one price, the lowest that applies: of 20 and 18 it is 18, with the market price
// 30 as `lineMoney`. Without a market price, the usual 20 is the `lineMoney` of a promotion at 10.
// `money` stays a number unless points are involved, while `lineMoney` is formatted text. A
// `hermesPrice` of false still lets the member price through, but a missing one doesn't.
test.each([
  [{}, all, { money: '', lineMoney: '', hermesTag: '' }],
  [
    { salePriceWithTax: 20, memberPrice: 18, marketPrice: 30 },
    all,
    { money: 18, lineMoney: '30.00', hermesTag: '会员价' },
  ],
  [
    { hermesPrice: 10, salePriceWithTax: 20, memberPrice: 18, hermesPriceTag: '秒杀' },
    all,
    { money: 10, lineMoney: '20.00', hermesTag: '秒杀' },
  ],
  [{ salePriceWithTax: 20, hermesPrice: null, memberPrice: 0 }, all, { money: 20, lineMoney: '', hermesTag: '' }],
  [{ salePriceWithTax: 20, memberPrice: 18 }, { hermesPrice: false }, { money: 18, lineMoney: '', hermesTag: '' }],
  [{ salePriceWithTax: 20, memberPrice: 18 }, {}, { money: 20, lineMoney: '', hermesTag: '' }],
  [{ pointPriceVO: { point: 500, amount: 9.9 } }, {}, { money: '500积分+9.90元', lineMoney: '', hermesTag: '' }],
])('goods with %o report the right prices for their poster', (priceItem, templateVariable, report) => {
  const onMoney = vi.fn()
  mount(mGoodsPrice, { props: { priceItem, templateVariable, onMoney } })
  // Exactly one report must come from mounting, even for goods without any price.
  expect(onMoney.mock.calls).toEqual([[report]])
})

test('a price that loads later is shown, and reported for the poster', async () => {
  // The object must be reactive, since the test changes a field of it and never passes a new prop.
  const priceItem = reactive({ salePriceWithTax: null as number | null })
  const onMoney = vi.fn()
  const line = mount(mGoodsPrice, { props: { priceItem, templateVariable: {}, onMoney } })
  priceItem.salePriceWithTax = 59
  // Vue updates the page in a later microtask, so the old text would still be there without this
  // wait.
  await line.vm.$nextTick()
  expect(line.text()).toBe('¥59.00')
  expect(onMoney).toHaveBeenLastCalledWith({ money: 59, lineMoney: '', hermesTag: '' })
})
