/*
 * Checks how a shopper's choices become the parameters of a search request. The tables cover the
 * scope of a search, price ranges and the mark of an active filter. The longer test follows ticked
 * options through the whole chain: sections are built from a search result, ticks are reduced to
 * what these offer, and the rest is turned into a filter.
 */
import { expect, test } from 'vitest'
import { searchHistoryTypes, SearchPageType } from '@/api/codes/search'
import type { FilterParams } from '@/api/search'
import {
  goodsFilterParams,
  onlyOfferedTicks,
  priceRangeText,
  filterSectionsOf,
  storeFilterParams,
} from './filter-choices'
import { isFilterActive, searchParams, type SearchChoice, type SearchScope } from './search-params'

const place = { regionCode: 310115, longitude: 121.5, latitude: 31.2 }

// Each row holds a scope, a choice and the expected part of the parameters. With type 1 the
// channel is sent as a list in `channelCodes`, otherwise as plain text in `channelCode`, even if
// it is empty.
test.each<[SearchScope, Partial<SearchChoice>, object]>([
  [{ channelCode: '' }, {}, { channelCode: '', historyType: searchHistoryTypes.goods, is_point_mp: 0 }],
  [{ channelCode: '110003' }, {}, { channelCode: '110003' }],
  [{ channelCode: '110001' }, { type: 1 }, { channelCodes: ['110001'] }],
  [{ pageType: SearchPageType.storeWord, storeId: 6 }, {}, { storeId: 6, historyType: searchHistoryTypes.store }],
  [{ pageType: SearchPageType.points }, {}, { is_point_mp: 1, historyType: searchHistoryTypes.points }],
  [
    { pageType: SearchPageType.activity, promotionId: 9, promotionSearchType: 1 },
    {},
    { promotionIds: 9, searchType: 1 },
  ],
  // The filter's category replaces the category of the search, except on the page of a category. Empty fields of the
  // filter are ignored.
  [
    { pageType: SearchPageType.promotion, navCategoryIds: 1 },
    { filter: { navCategoryIds: '2' } },
    { navCategoryIds: '2' },
  ],
  [
    { pageType: SearchPageType.promotion, navCategoryIds: 1 },
    { filter: { navCategoryIds: '' } },
    { navCategoryIds: 1 },
  ],
  [
    { pageType: SearchPageType.category, navCategoryIds: 1 },
    { filter: { navCategoryIds: '2' } },
    { navCategoryIds: 1 },
  ],
])('a search in %o with %o sends the parameters %o', (scope, choice, expected) => {
  // Compares only the fields that a row names, so the random `guid` needs no expected value.
  expect(searchParams(scope, { place, ...choice })).toMatchObject(expected)
})

// A limit of 0 counts as missing, so "0" without an upper limit gives an empty range. Two limits
// are sorted as numbers.
test.each([
  ['500', '100', '100,500'],
  ['12.5', '20', '12.5,20'],
  ['100', '', '100,'],
  ['', '50', ',50'],
  ['0', '', ''],
  ['', '', ''],
])('a price filter from %j to %j becomes the range %j', (low, high, range) => {
  expect(priceRangeText(low, high)).toBe(range)
})

/**
 * The brand and the colour share the id 1, which shows that the keys of their sections must
 * differ. Category 11 has a child, so only 12 becomes an option.
 */
const searchResult = {
  brandResult: [{ id: 1, name: '行者' }],
  navCategoryTreeResult: [{ id: 11, name: '鞋靴箱包', children: [{ id: 12, name: '运动鞋' }] }],
  productAttributeResultList: [{ id: 901, name: '发货地', attributeValues: [{ code: 35, value: '福建省' }] }],
  salesAttributeResult: [
    { id: 1, name: '颜色', attributeValues: [{ code: 'a', value: '白色' }] },
    { id: 2, name: '尺码', attributeValues: [{ code: 'b', value: '40' }] },
  ],
}

test('ticked choices become search parameters: attributes of products by code, those of variants by text', () => {
  const sections = filterSectionsOf(searchResult)
  // Delivery modes and promotions are absent from the result, and sections without options are
  // dropped.
  expect(sections.map(({ title }) => title)).toEqual(['品牌', '商品分类', '发货地', '颜色', '尺码'])
  const sectionKeyOf = (title: string) => sections.find((section) => section.title === title)!.key
  // Brand 7 isn't offered and `promotionTypes` has no section, so both ticks disappear and brand 1
  // and the colour remain.
  const ticks = onlyOfferedTicks(
    { [sectionKeyOf('品牌')]: [1, 7], [sectionKeyOf('颜色')]: ['白色'], promotionTypes: [1500] },
    sections,
  )
  const filter = goodsFilterParams(ticks, '10,20', searchResult, false)
  expect(filter).toMatchObject({ brandIds: '1', promotionTypes: '', priceRange: '10,20', pointRange: '' })
  // A product attribute without ticks is still sent, with an empty list, whereas the unticked
  // size, a sales attribute, is left out.
  expect(JSON.parse(filter.shoppingGuideJson!).attributeJson).toEqual([
    { attributeId: 901, attrValueIds: [] },
    { attributeId: 1, attrValueIds: ['白色'] },
  ])
  expect(goodsFilterParams({}, '10,20', searchResult, true)).toMatchObject({ priceRange: '', pointRange: '10,20' })
  expect(['100,', ',50'].map((range) => goodsFilterParams({}, range, searchResult, false).priceRange)).toEqual([
    '100,99999999',
    '0,50',
  ])
})

// Only non-empty texts and ticked attributes mark a filter as active. The delivery time is the
// number 30, so it doesn't count, and neither does the empty list of attribute 901.
test.each<[string, FilterParams, boolean]>([
  ['nothing ticked', goodsFilterParams({}, '', searchResult, false), false],
  ['a brand', goodsFilterParams({ brandIds: [1] }, '', searchResult, false), true],
  ['an attribute', goodsFilterParams({ 'sales 1': ['白色'] }, '', searchResult, false), true],
  ['stars', storeFilterParams({ rating: '5' }), true],
  ['a delivery time alone', storeFilterParams({ distributionTime: 30 }), false],
])('the search’s filter with %s is shown as active: %s', (_, filter, isMarked) => {
  expect(isFilterActive(filter)).toBe(isMarked)
})
