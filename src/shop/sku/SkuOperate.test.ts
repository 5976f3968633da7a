/*
 * Mounts the button bar for goods in a pre-sale, and checks its captions and the kind of purchase
 * that a click starts. The sku and the promotion's belt both feed the bar, and either may name the
 * deposit.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { businessTypes } from '@/api/codes/cart'
import { HermesType } from '@/api/codes/promotion'
import { skuHelpers } from './sku-helpers'
import SkuOperate from './SkuOperate.vue'

const belt = { endTime: 1_700_000_000_000, presell: { deposit: 30 } }

test.each([
  ['on the product page', { isProductPage: true }, ['立即购买', '立即购买']],
  ['in a live room', {}, ['加入购物车', '立即购买']],
])('%s, the buttons for a pre-sale read %o', (_, props, captions) => {
  const sku = { hermesType: HermesType.preSale, hermesSubType: 1902, stockNum: 5, canAddCart: true }
  // The captions have to be the same with and without the belt.
  for (const productHermesBelt of [undefined, belt]) {
    const bar = mount(SkuOperate, { props: { sku, productHermesBelt, btnOptions: ['cart', 'buy'], ...props } })
    expect(bar.findAll('.goods-action-button__text > span').map((text) => text.text())).toEqual(captions)
  }
})

test.each([
  ['the price', { hermesSubType: HermesType.preSaleDeposit }, {}],
  ['only the promotion', {}, { singleHermesSubType: HermesType.preSaleDeposit }],
])('the button of a pre-sale asks only for the deposit if %s names it', async (_, price, promotion) => {
  // The reset clears the calls of the previous case, so that these can't satisfy the expectation.
  // The promise never settles, which keeps the test from running whatever follows a purchase.
  const buy = vi
    .spyOn(skuHelpers, 'buy')
    .mockReset()
    .mockReturnValue(new Promise(() => {}))
  // In the second case the sku has no `hermesSubType`, so the deposit can only come from the
  // belt's `singleHermesSubType`.
  const sku = { hermesType: HermesType.preSale, stockNum: 5, salePriceWithTax: 300, ...price }
  const props = { mpId: 1, sku, productHermesBelt: { ...belt, ...promotion }, btnOptions: ['buy' as const] }
  const button = mount(SkuOperate, { props }).get('button')
  expect(button.text()).toContain('立即付定金')
  await button.trigger('click')
  await flushPromises()
  expect(buy).toHaveBeenCalledWith(expect.objectContaining({ businessType: businessTypes.deposit }))
})
