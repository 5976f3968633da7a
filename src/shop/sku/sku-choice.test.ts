/*
 * Checks how the choice of a variant or of the parts of a set determines price, stock, limits,
 * messages and buttons. The tests build their goods with `goodsInSettings`, which converts
 * settings without a request, and hand them with the same settings to `useSkuChoice`. They then
 * choose something or replace the goods as a whole, and read the derived values straight
 * afterwards, with no waiting in between. So these values have to be up to date as soon as a
 * choice or the goods change.
 */
import { expect, test } from 'vitest'
import { reactive, shallowRef } from 'vue'
import type { MpPriceStock } from '@/api/price'
import type { KnownGoods, SpecCombination } from '@/api/product'
import { goodsInSettings, type SkuSettings } from './sku-goods'
import { useSkuChoice } from './use-sku-choice'

/**
 * Makes a variant whose code spells its options: `RS` gets the specs `R` and `S`, in the order of
 * the option groups. Fields in `row` replace the defaults, a stock of 9 and a price of 10.
 */
const createVariant = (code: string, row: Partial<MpPriceStock> = {}) =>
  ({ skuId: code, specs: [...code], attrs: [...code], stockNum: 9, salePriceWithTax: 10, ...row }) as SpecCombination

function createChoice(settings: SkuSettings, ...skus: SpecCombination[]) {
  // Derives the two option groups from the variants, so that options and variants match. The set
  // removes repeats: `RS`, `RM` and `BS` give `R`, `B` in the first group and `S`, `M` in the
  // second.
  const specList = ['颜色', '尺码'].map((title, index) => ({
    title,
    list: [...new Set(skus.map(({ specs }) => specs[index]))].map((code) => ({ code, value: code })),
  }))
  // Without variants, the option lists are left out here, because an empty `specList` would
  // replace one that the settings contain.
  const goods = shallowRef(
    goodsInSettings({ ...settings, ...(skus.length && { specList, specCombinationList: skus }) }),
  )
  // `reactive` unwraps the refs, so the tests read `choice.stockNum` without `.value`, and
  // `toMatchObject` can compare plain values.
  const choice = reactive(useSkuChoice(settings, goods))
  choice.resetChoices()
  return { choice, goods }
}

// Two of the variants have a promotion with a stock of its own. `RM` has 9 pieces, but 2 for the
// promotion, and these 2 are the limit.
test('price, stock, limit and buttons follow the chosen variant', () => {
  const limited = { hermesId: 1, hermesType: 1500, limitRule: 0 }
  const { choice } = createChoice(
    { canAddCart: true },
    createVariant('RS', { salePriceWithTax: 20 }),
    createVariant('RM', { ...limited, hermesStockNum: 2, hermesPrice: 5 }),
    createVariant('BS', { ...limited, hermesStockNum: 0 }),
    createVariant('BM', { stockNum: 0 }),
  )
  // No variant is chosen yet, so the range covers all of them: from 5, the promotion price of
  // `RM`, to 20, the price of `RS`. The message names the first group without a choice.
  expect([choice.priceRange, choice.errorMessage]).toEqual([[5, 20], '请选择颜色~'])
  // Asks for 6 pieces before the variant is known. This count has to shrink when `RM`, with a
  // limit of 2, is chosen below.
  choice.changeStepper(6)

  choice.selectSpecs(['R', ''])
  expect(choice.errorMessage).toBe('请选择尺码~')
  choice.selectSpecs(['R', 'M'])
  expect(choice).toMatchObject({ goodsCount: 2, stepperMax: 2, stepperExtraText: '个人限购2件', errorMessage: '' })
  choice.selectSpecs(['B', 'S'])
  expect(choice).toMatchObject({ goodsCount: 0, btnDisabled: true, stepperExtraText: '个人限购0件' })
  choice.selectSpecs(['R', 'S'])
  // The count was 0 for the sold-out `BS`. It rises to 1, the least that can be bought, and
  // doesn't return to the 6 from before.
  expect(choice).toMatchObject({ goodsCount: 1, stepperMax: 9, btnDisabled: false, stepperExtraText: undefined })
  choice.selectSpecs(['B', 'M'])
  expect(choice.btnOptions).toEqual(['notice'])
})

// The maximum is 3, from `exchangeNum`, although the promotion has no stock and the product itself
// has 9.
test('goods exchanged for points ignore the start and the stock of a promotion', () => {
  const promotion = { hermesId: 1, hermesType: 1500, hermesStatus: 2, hermesPrice: 5, hermesStockNum: 0 }
  const goods = { ...promotion, pointPriceVO: { point: 500, amount: 0, exchangeNum: 3 }, stockNum: 9 }
  const { choice } = createChoice({ pageType: 18, goods })
  expect(choice).toMatchObject({ stepperMax: 3, btnDisabled: false, sku: { hermesStatus: null } })
})

test('a chosen variant is deselected if it isn’t sold in the new region', () => {
  const { choice, goods } = createChoice({ skuId: 'RM' }, createVariant('RS'), createVariant('RM'))
  expect(choice.chosenSku?.skuId).toBe('RM')
  // Replaces the whole object, since a `shallowRef` doesn't notice changes inside it. `R` still
  // exists in `RS`, yet the message asks for the colour again, so the options are cleared
  // together.
  goods.value = { ...goods.value, specCombinationList: [createVariant('RS')] }
  expect(choice).toMatchObject({ chosenSku: undefined, errorMessage: '请选择颜色~' })
})

/**
 * Rows used with these settings have a promotion price but no type. Whether they belong to the
 * group depends on their `hermesId`: a missing one counts as the group's, while 2 differs from 1.
 */
const joinsGroup = { canAddCart: false, hermes: { hermesId: '1', hermesType: '2100' } }

// The columns are the name, the settings, fields of the product's row and the expected buttons in
// their order. Types occur both as numbers and as texts, as page params are texts.
test.each<[string, SkuSettings, KnownGoods, string[]]>([
  ['plain', {}, { canAddCart: true }, ['cart', 'buy']],
  ['not for the cart', {}, { canAddCart: false }, ['buy']],
  ['sold out', {}, { stockNum: 0 }, ['notice']],
  ['for points', { pageType: '18' }, {}, ['buy']],
  ['of a group offer', {}, { hermesType: 2100 }, ['oneCollage', 'initiateCollage']],
  ['to join a group', { hermes: { hermesId: 1 } }, { hermesType: 2100 }, ['confirm']],
  ['a trial', { hermes: { hermesId: 1 } }, { hermesType: 2500 }, ['confirm']],
  [
    'of a group offer, where a trial was',
    { hermes: { hermesId: 1, hermesType: 2500 } },
    { hermesType: 2100 },
    ['oneCollage', 'initiateCollage'],
  ],
  ['to join a group whose kind isn’t named', joinsGroup, { hermesPrice: 8 }, ['confirm']],
  ['of another offer than the group, whose kind isn’t named', joinsGroup, { hermesId: 2, hermesPrice: 8 }, ['buy']],
  ['announced for a community group', { hermes: { hermesType: '2900' } }, { hermesStatus: 2 }, ['cart']],
  ['from a list of reviews', { type: 'select' }, { stockNum: 0 }, ['reset', 'confirm']],
  ['from a line of the cart', { type: 'confirm' }, {}, ['confirm']],
])('the right buttons are offered for goods that are %s', (_, settings, row, buttons) => {
  // `row` comes after the default stock of 5, so that a case can make the goods sold out.
  expect(createChoice({ ...settings, goods: { stockNum: 5, ...row } }).choice.btnOptions).toEqual(buttons)
})

test('choosing the parts of a set updates its price and stock', () => {
  const createPart = (subMpId: number, stockNum: number, subAddPrice = 0) => ({
    subMpId,
    stockNum,
    subAddPrice,
    subNum: 1,
    chineseName: '',
  })
  // The shopper must choose 2 of 3 parts. Part 2 costs 5 more, and part 3 is sold out.
  const specCombineList = [
    {
      id: 1,
      groupName: '甜口',
      selectNum: 2,
      mpCombineList: [createPart(1, 8), createPart(2, 3, 5), createPart(3, 0)],
    },
  ]
  const { choice } = createChoice({ specCombineList, combineType: 1, combineIds: [3, 1] })
  // Part 3 is dropped from the preselected ids because it has no stock. One part remains, which is
  // fewer than the required 2.
  expect(choice).toMatchObject({ combineIds: [1], errorMessage: '请选择甜口（必选2件）~' })
  choice.selectCombine([2, 1])
  // The ids take the order of the group, not that of the clicks. The extra price is 0 + 5, and the
  // stock is that of the scarcer part, min(8, 3) = 3.
  expect(choice).toMatchObject({ combineIds: [1, 2], materialPrice: 5, stockNum: 3, errorMessage: '' })

  expect(choice.btnOptions).toEqual(['cart', 'buy'])
  expect(createChoice({ specCombineList, pageType: 18 }).choice.btnOptions).toEqual(['buy'])

  // Fixed parts can't be deselected, so the sold-out part 3 stays and makes the whole set
  // unavailable.
  const fixed = createChoice({ specCombineList, combineType: 0 }).choice
  expect(fixed).toMatchObject({ combineIds: [1, 2, 3], errorMessage: '该组合商品暂无库存' })
})

test('a set whose parts have no stock uses its own, and takes any number of parts if none is required', () => {
  // Neither part has a `stockNum`. An unknown stock must not count as 0, or the set would be sold
  // out despite its own stock of 4.
  const specCombineList = [{ id: 1, mpCombineList: [{ subMpId: 1 }, { subMpId: 2 }] }]
  for (const combineType of [0, 1]) {
    const goods = { stockNum: 4, checkedCombine: [] }
    const { choice } = createChoice({ specCombineList, combineType, combineIds: [1, 2], goods })
    expect(choice).toMatchObject({ combineIds: [1, 2], stockNum: 4, stepperMax: 4, errorMessage: '' })
  }
})

test('a stock of "99+" limits neither a purchase nor a set with a rarer part', () => {
  // The cast is needed because the type allows only numbers. `Math.min('99+', 3)` would be `NaN`,
  // so such a stock has to be converted before stocks are compared.
  const plenty = '99+' as unknown as number
  const goods = { stockNum: 9, hermesId: 1, hermesStockNum: plenty, limitRule: 1 }
  expect(createChoice({ goods }).choice).toMatchObject({ goodsCount: 1, stepperMin: 1, stepperMax: 9 })
  // The index becomes the id, so the first part has the id 0, which must count as a real id.
  const parts = [plenty, 3].map((stockNum, subMpId) => ({ subMpId, stockNum }))
  for (const combineType of [0, 1]) {
    const set = { specCombineList: [{ id: 1, mpCombineList: parts }], combineType, combineIds: [0, 1] }
    expect(createChoice(set).choice).toMatchObject({ stockNum: 3, stepperMax: 3 })
  }
})

test.each<[string, SkuSettings, string[]]>([
  ['the only one', {}, ['A']],
  ['the one that its page shows', { skuId: 'A' }, ['B', 'A']],
  ['the one that its price is for', { goods: { skuId: 'A' } }, ['B', 'A']],
])('if a product has no options to choose from, the variant that is bought is %s', (_, settings, ids) => {
  // `B` comes first in two of the cases, so simply taking the first variant would fail there.
  const { choice, goods } = createChoice(settings, ...ids.map((id) => createVariant(id)))
  // Removes the options afterwards, because `createChoice` builds two groups for any variants it
  // gets. The choice must follow without another call of `resetChoices`.
  goods.value = {
    ...goods.value,
    specList: [],
    specCombinationList: ids.map((id) => ({ ...createVariant(id), specs: [] })),
  }
  expect(choice).toMatchObject({ chosenSku: { skuId: 'A' }, stockNum: 9, errorMessage: '' })
})
