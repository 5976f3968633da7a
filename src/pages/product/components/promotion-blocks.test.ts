/*
 * Checks the texts of a promotion on the product page, the prices on its share poster, and the
 * notices about group purchases. Each price case feeds one band to both `posterPrice` and the
 * mounted decoration, so the two can't drift apart unnoticed. The notices are stepped through with
 * fake timers.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import productDecoration from './productDecoration.vue'
import { announcedPromotion, posterPrice, type PromotionBand } from '../promotion-band'
import type { ProductPage } from '../provide-product-page'
import { productPageKey } from '../use-product-page'
import productGroupTip from './productGroupTip.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const presell = { deposit: 30, depositSwell: 60, depositSwellDiscount: 30 }
/**
 * `finalPrice` stays 70 unless a case overrides it. It fits the lone coupon, 100 − 30, but not
 * three pieces, (100 × 3 − 30) / 3 = 90, so the patterns for several pieces begin at the equals
 * sign.
 */
const prices = { hermesPrice: 80, productSalePrice: 100, finalPrice: 70 }
/**
 * The cases are built while the tests are collected, before the fake clock starts, so `endTime` is
 * one minute after the real time of that moment.
 */
const makeBand = (singleHermesType?: number, singleHermesSubType?: number, more = {}): PromotionBand => ({
  ...prices,
  singleHermesType,
  singleHermesSubType,
  endTime: Date.now() + 60_000,
  ...more,
})
/**
 * With `finalPrice` and `coupon` present, the pattern that forbids 预估 proves that an announced
 * promotion hides the estimate.
 */
const notStarted = {
  hermesStatus: 2,
  hermesType: 1500,
  hermesPrice: 80,
  salePriceWithTax: 99,
  hermesStartTime: '2050-01-01 10:00:00',
  finalPrice: 70,
  coupon: 10,
}

/**
 * When the poster doesn't take its price from the band, it falls back to these, and the member
 * price of 90 wins over the sale price of 100.
 */
const goods = { salePriceWithTax: 100, memberPrice: 90 }
const memberPriceOptions = { posterPrice: 90, posterTags: ['会员价'] }

test.each([
  ['a discount', makeBand(1400), { posterPrice: 80, posterLine: 100 }, /距活动结束/],
  ['a group', makeBand(2100, 2101, { groupBuyTargetPopulation: 3 }), { posterPrice: 80, posterLine: 100 }, /3人团/],
  ['a group of a size yet unknown', makeBand(2100, 2101), { posterPrice: 80, posterLine: 100 }, /^(?!.*人团)/],
  [
    'a deposit',
    makeBand(1900, 1901, { presell }),
    { posterPrice: 80 },
    /定金¥30\.00.*预售价￥80.*可抵￥60.*-¥30\.00定金膨胀优惠/,
  ],
  [
    'a deposit that saves nothing',
    makeBand(1900, 1901, { presell: { deposit: 30 } }),
    { posterPrice: 80 },
    /定金¥30\.00.*预售价￥80(?!.*可抵)/,
  ],
  ['a pre-sale paid whole', makeBand(1900, 1902), { posterPrice: 80 }, /预售价¥80\.00/],
  [
    'one that has not started',
    announcedPromotion(notStarted),
    { posterPrice: 80, posterLine: 99 },
    /¥99\.00距活动开始(?!.*预估)/,
  ],
  [
    'a coupon alone',
    makeBand(undefined, undefined, { hermesPrice: null, coupon: 30 }),
    memberPriceOptions,
    /^¥70\.00预估到手价=¥100\.00零售价-¥30\.00优惠券$/,
  ],
  [
    'the best price of three',
    makeBand(0, 0, { hermesPrice: null, coupon: 30, bestHermesNum: 3, couponIds: [1] }),
    memberPriceOptions,
    /=\(¥100\.00\*3零售价-¥30\.00优惠券\)\/3领券$/,
  ],
  [
    'the best price of two in a discount',
    makeBand(1400, 0, { coupon: 20, bestHermesNum: 2, singleHermesTag: '折扣价' }),
    { posterPrice: 80, posterLine: 100, posterTags: ['折扣价'] },
    /=\(¥80\.00\*2折扣价-¥20\.00优惠券\)\/2$/,
  ],
  ['nothing taken off', makeBand(2300), memberPriceOptions, /^$/],
])('the product page and its poster show the right prices for %s', (_, band, poster, text) => {
  expect(posterPrice(goods, 0, band)).toEqual(poster)
  const page = { band, isFirstRendered: true, product: {} } as ProductPage
  const block = mount(productDecoration, { global: { provide: { [productPageKey as symbol]: page } } })
  expect(block.text().replace(/\s/g, '')).toMatch(text)
})

const makeMessage = (userNickname: string, type = 0) => ({ userNickname, type })
const mountGroupTip = (list: ReturnType<typeof makeMessage>[]) =>
  mount(productGroupTip, { props: { list }, global: { stubs: { transition: true } } })

test('new members of group purchases are shown one after the other, with masked names', async () => {
  // Names of four, two and one characters cover the masking: the first character stays, a last one
  // stays from three on, and a single one isn't masked.
  const list = [makeMessage('欧阳娜娜', 1), makeMessage('李四'), makeMessage('赵')]
  const tip = mountGroupTip(list)
  const shownTexts = [tip.text()]
  for (let index = 0; index < 3; index++) {
    await vi.advanceTimersByTimeAsync(3300)
    shownTexts.push(tip.text())
  }
  expect(shownTexts.map((text) => text.replace(/\s/g, ''))).toEqual([
    '欧**娜开团成功！',
    '李*拼团成功！',
    '赵拼团成功！',
    '',
  ])
  // The tip must not use up the array that was passed to it, although it shows the entries one by
  // one.
  expect(list).toHaveLength(3)

  await tip.setProps({ list: [makeMessage('王小明')] })
  expect(tip.text()).toContain('王*明')
  await tip.setProps({ list: [] })
  expect(tip.text()).toBe('')
})
