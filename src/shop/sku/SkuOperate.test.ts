import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { HermesType } from '@/api/codes/promotion'
import SkuOperate from './SkuOperate.vue'

const belt = { endTime: 1_700_000_000_000, presell: { deposit: 30 } }

test.each([
  ['on its own page all buttons', { isProductPage: true }, ['立即购买', '立即购买']],
  ['in a live the one that buys', {}, ['加入购物车', '立即购买']],
])('of a pre-sale, %s: %o', (_, props, captions) => {
  const sku = { hermesType: HermesType.preSale, hermesSubType: 1902, stockNum: 5, canAddCart: true }
  for (const productHermesBelt of [undefined, belt]) {
    const bar = mount(SkuOperate, { props: { sku, productHermesBelt, btnOptions: ['cart', 'buy'], ...props } })
    expect(bar.findAll('button span:first-child').map((text) => text.text())).toEqual(captions)
  }
})
