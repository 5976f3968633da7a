import { expect, test } from 'vitest'
import { purchaseButtonsFor, type ButtonConditions } from './purchase-buttons'

const makeButtonGroup = (type: string, ...btnGroup: { type?: string; text?: string }[]) => ({ type, btnGroup })
const twoButtons = [{}, {}]
const templateVariable = {
  Groups: [
    makeButtonGroup('promote', ...twoButtons),
    makeButtonGroup('seckill', ...twoButtons),
    makeButtonGroup('collage', { type: 'oneCollage' }, { type: 'initiateCollage' }),
    makeButtonGroup('presale', { text: '预售' }, { text: '购买' }),
  ],
}
const inStock = { stockNum: 8 }
const notStarted = { hermesStatus: 2, hermesStartTime: '2026-05-20 10:00:00' }
const deposit = { deposit: 20, depositEndTime: Date.parse('2026-05-20T10:00:00+08:00') }

const buttonText = ({ type, text, price, note, disabled }: ReturnType<typeof purchaseButtonsFor>[number]) =>
  `${type} ${[text, price, note].filter((part) => part != null && part !== '').join(' ')}${disabled ? ' (off)' : ''}`

test.each<[string, ButtonConditions, string[]]>([
  ['plain', {}, ['cartBtn 加入购物车', 'buyBtn 立即购买']],
  ['not for the cart', { canAddCart: false }, ['buyBtn 立即购买']],
  ['off sale, and without stock', { canSale: false, stockNumType: 2 }, ['goBtn 再逛逛']],
  ['without stock, for points', { stockNumType: 2, pageType: 18 }, ['tipBtn 到货通知']],
  ['for points', { pageType: 18 }, ['buyBtn 立即兑换']],
  ['for points, elsewhere', { pageType: 18, canAreaNotSale: true }, ['buyBtn 立即兑换 (off)']],
  ['elsewhere', { canAreaNotSale: true }, ['cartBtn 加入购物车 (off)', 'buyBtn 立即购买 (off)']],
  ['not started', { sku: { hermesType: 1500, ...notStarted } }, ['startBtn 05.20 10:00:00开始 (off)']],
  ['seckill', { sku: { hermesType: 1500, hermesStatus: 4 }, canAddCart: false }, ['buyBtn 立即购买']],
  ['a kind without buttons', { sku: { hermesType: 1400 } }, []],
  [
    'group buying',
    { sku: { hermesType: 2100, hermesPrice: 8, salePriceWithTax: 10 }, canAddCart: false },
    ['oneCollage 10 一人团', 'initiateCollage 8 发起拼团'],
  ],
  ['group buying of the other kind', { sku: { hermesType: 2200 } }, ['oneCollage 一人团', 'initiateCollage 发起拼团']],
  [
    'pre-sale with a deposit',
    { sku: { hermesType: 1900 }, productHermesBelt: { singleHermesSubType: 1901, presell: deposit } },
    ['buyBtn 立即付定金 20 05.20 10:00:00结束'],
  ],
  [
    'pre-sale of which only the price is known',
    { sku: { hermesType: 1900, hermesSubType: 1901 } },
    ['buyBtn 立即付定金'],
  ],
  [
    'pre-sale, paid whole',
    { sku: { hermesType: 1900 }, productHermesBelt: { singleHermesSubType: 1902, presell: deposit } },
    ['buyBtn 立即购买 05.20 10:00:00结束'],
  ],
  ['pre-sale of the other kind', { sku: { hermesType: 2000 } }, ['buyBtn 立即购买']],
])('the product page has the right buttons for a product: %s', (_, conditions, texts) => {
  const buttons = purchaseButtonsFor({ templateVariable, canAddCart: true, priceAndStock: inStock, ...conditions })
  expect(buttons.map(buttonText)).toEqual(texts)
})
