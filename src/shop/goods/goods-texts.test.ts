/*
 * Checks the texts on product cards by comparing plain strings, with no component mounted. The
 * cases concentrate on limits between steps and on values that are missing, empty or not a number.
 */
import { expect, test } from 'vitest'
import { toShownText } from '@/utils/shown-text'
import {
  reviewSummaryText,
  deliveryTermTexts,
  getNum,
  getSellingPoints,
  soldCountText,
  deliveryTimeAndDistanceTexts,
} from './goods-texts'

const goods = { mpId: 1, mpName: '茶' }

// A step counts only once it is exceeded: 200 still gives "100+" and 201 gives "200+". Above 10000
// the count is divided and rounded down, so 25000 becomes 2.
test.each([
  [100, '100'],
  [101, '100+'],
  [200, '100+'],
  [201, '200+'],
  [5001, '5000+'],
  [10000, '5000+'],
  [10001, '1万+'],
  [25000, '2万+'],
])('%i reviews are shown as %s', (count, text) => {
  expect(getNum(count)).toBe(text)
})

// An undefined `minPrice` means that the terms are still loading, which gives dashes. An empty
// string counts as loaded, so it becomes 0 and the missing fee means free delivery.
test.each([
  [soldCountText({ ...goods, volume4sale: 12000 }), '已售12000件'],
  [soldCountText(goods), '已售0件'],
  [soldCountText({ ...goods, pointPriceVO: { point: 5, amount: 0 }, pointVolume4sale: 12000 }), '已兑换1万+'],
  [reviewSummaryText({ ...goods, commentInfo: { commentNum: 150, goodRate: 98 } }), '100+条评价 98%好评'],
  [reviewSummaryText({ ...goods, commentInfo: { commentNum: 0, goodRate: 100 } }), '暂无评价'],
  [getSellingPoints(['现摘', '包邮', '坏果包赔', '礼盒装']), '现摘 | 包邮 | 坏果包赔'],
  [deliveryTermTexts(goods, { startPrice: true, distributionPrice: true }).join(), '起送￥--,配送费 --'],
  [
    deliveryTermTexts({ ...goods, minPrice: '' }, { startPrice: true, distributionPrice: true }).join(),
    '起送￥0,免配送费',
  ],
  [
    deliveryTermTexts({ ...goods, minPrice: 20, distributionPrice: 5 }, { distributionPrice: true }).join(),
    '配送费 ￥5',
  ],
  [
    toShownText(deliveryTermTexts({ ...goods, minPrice: 20, distributionPrice: NaN }, { distributionPrice: true })[0]),
    '配送费 ￥--',
  ],
  [
    deliveryTimeAndDistanceTexts({ ...goods, distance: 0.8 }, { distributionTime: true, awayFrom: true }).join(),
    '--分钟,800m',
  ],
  [
    deliveryTimeAndDistanceTexts({ ...goods, distance: 1.25, distributionTime: 30 }, { awayFrom: true }).join(),
    '1.3km',
  ],
])('the texts on a product’s card are right: %s', (actualText, text) => {
  expect(actualText).toBe(text)
})
