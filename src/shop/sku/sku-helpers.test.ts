/*
 * Checks the conversions between the service's data, the options in the sheet and the params for
 * cart and checkout. Most tests call a function of `skuHelpers` with small literals, in which ids
 * and codes are numbers in one place and texts in another. The last one runs `buy` with a fake
 * router and reads what it leaves in `minCache`.
 */
import { expect, test, vi } from 'vitest'
import type { ProductSku, SpecMaterialGroup } from '@/api/product'
import type { Router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { skuHelpers } from './sku-helpers'

/**
 * An extra has two ids: `storeMpId`, by which it is chosen, and `id`, ten times as large here, so
 * that mixing them up would show.
 */
const extras = [
  {
    id: 1,
    groupName: '加料',
    selectNum: 2,
    materialList: [5, 6].map((storeMpId) => ({ id: storeMpId * 10, storeMpId })),
  },
  { id: 2, groupName: '加汤', selectNum: 1, materialList: [{ id: 70, storeMpId: 7 }] },
] as unknown as SpecMaterialGroup[]

test('a variant’s values have the order of the option groups, and a missing picture is the product’s', () => {
  const attributes = ['尺码', '颜色'].map((attValue, attNameId) => ({ attNameId, attValue, selectValues: '[]' }))
  // The values are listed in the opposite order of the attributes, so they have to be matched by
  // `attNameId`. One of these ids is 0.
  const serialAttrList = [
    { attNameId: 1, attValue: '红色', attValueVCode: 'R' },
    { attNameId: 0, attValue: '小', attValueVCode: 'S' },
  ]
  const sku = {
    mpId: 1,
    canAddCart: 1,
    serialProductVO: { typeOfProduct: 2, merchantProductId: 1, serialAttrList },
  } as ProductSku
  expect(skuHelpers.getSpecCombinationList([sku], 'shirt.png', attributes)).toMatchObject([
    { specs: ['S', 'R'], attrs: ['小', '红色'], src: 'shirt.png' },
  ])
})

test('options match their variants whether the codes are numbers or texts', () => {
  const attribute = { attNameId: 1, attValue: '颜色', selectValues: '[{"code":7,"value":"红色"}]' }
  const serialAttrList = [{ attNameId: '1', attValue: '红色', attValueVCode: '7' }]
  const sku = {
    mpId: 1,
    skuId: 1,
    canAddCart: 1,
    serialProductVO: { typeOfProduct: 2, merchantProductId: 1, serialAttrList },
  }
  const [{ list }] = skuHelpers.getSpecList([attribute])
  // Compares with the option's own code instead of a literal: the number 7 and the text '7' must
  // end up equal, or no variant could be found for the option.
  expect(skuHelpers.getSpecCombinationList([sku], '', [attribute])).toMatchObject([{ specs: [list[0].code] }])
})

test('missing lists of options, extras or parts count as empty', () => {
  const group = { id: 1, groupName: '加料', selectNum: 2 }
  expect(skuHelpers.getSpecMaterialList([group])).toEqual([{ ...group, materialList: [] }])
  expect(skuHelpers.getCheckedCombine([group], [1])).toEqual([])
  expect(skuHelpers.getSpecList([{ attValue: '颜色' }])).toEqual([{ title: '颜色', list: [] }])
  const sku = { mpId: 1, skuId: 1, canAddCart: 1, serialProductVO: { typeOfProduct: 2, merchantProductId: 1 } }
  // The missing value becomes an empty text and isn't left out, so that `specs` keeps one entry
  // per option group.
  expect(skuHelpers.getSpecCombinationList([sku], '', [{ attValue: '颜色' }])).toMatchObject([{ specs: [''] }])
})

test('chosen extras are sent in the order of the menu, without empty groups', () => {
  // The ids are given as '6' and 5, but the result follows the group's list, 5 before 6. Group 2
  // has no chosen extra and disappears.
  expect(skuHelpers.getMaterialGroupList(extras, ['6', 5])).toEqual([
    {
      id: 1,
      materialList: [
        { num: 1, storeMpId: 5 },
        { num: 1, storeMpId: 6 },
      ],
    },
  ])
  // The id 7 is a `storeMpId` and becomes `refMpId`, while the extra's own id, 70, becomes
  // `ingredientId`.
  expect(skuHelpers.getIngredientList(extras, [7])).toEqual([{ num: 1, refMpId: 7, groupId: 2, ingredientId: 70 }])
})

test('buying opens the checkout with the chosen goods and the page to return to', async () => {
  const push = vi.fn()
  const router = { push, currentRoute: { name: 'ProductDetail', query: { mpId: '1' } } } as unknown as Router
  await skuHelpers.buy({ router, storeMpId: 1, num: 2, businessType: 10, ingredientList: [], children: [] })
  // The empty lists passed to `buy` are missing from the line, because fields without a value are
  // dropped.
  expect(minCache.get('OrderConfirmParams')).toEqual({ businessType: 10, mpList: [{ storeMpId: 1, num: 2 }] })
  expect(minCache.get('OrderConfirmBack')).toEqual({ name: 'ProductDetail', params: { mpId: '1' } })
  // The route carries no params, since the checkout's data travel through `minCache`.
  expect(push).toHaveBeenCalledWith({ name: 'OrderConfirm' })
})
