import { expect, test, vi } from 'vitest'
import type { ProductSku, SpecMaterialGroup } from '@/api/product'
import type { Router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { skuHelpers } from './sku-helpers'

const extras = [
  {
    id: 1,
    groupName: '加料',
    selectNum: 2,
    materialList: [5, 6].map((storeMpId) => ({ id: storeMpId * 10, storeMpId })),
  },
  { id: 2, groupName: '加汤', selectNum: 1, materialList: [{ id: 70, storeMpId: 7 }] },
] as unknown as SpecMaterialGroup[]

test('the values of a SKU stand in the order of the groups; without a picture it takes the product’s', () => {
  const attributes = ['尺码', '颜色'].map((attValue, attNameId) => ({ attNameId, attValue, selectValues: '[]' }))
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

test('values and SKUs meet whether a code is a number or a text', () => {
  const attribute = { attNameId: 1, attValue: '颜色', selectValues: '[{"code":7,"value":"红色"}]' }
  const serialAttrList = [{ attNameId: '1', attValue: '红色', attValueVCode: '7' }]
  const sku = {
    mpId: 1,
    skuId: 1,
    canAddCart: 1,
    serialProductVO: { typeOfProduct: 2, merchantProductId: 1, serialAttrList },
  }
  const [{ list }] = skuHelpers.getSpecList([attribute])
  expect(skuHelpers.getSpecCombinationList([sku], '', [attribute])).toMatchObject([{ specs: [list[0].code] }])
})

test('where a list is missing there is nothing to choose', () => {
  const group = { id: 1, groupName: '加料', selectNum: 2 }
  expect(skuHelpers.getSpecMaterialList([group])).toEqual([{ ...group, materialList: [] }])
  expect(skuHelpers.getCheckedCombine([group], [1])).toEqual([])
  expect(skuHelpers.getSpecList([{ attValue: '颜色' }])).toEqual([{ title: '颜色', list: [] }])
  const sku = { mpId: 1, skuId: 1, canAddCart: 1, serialProductVO: { typeOfProduct: 2, merchantProductId: 1 } }
  expect(skuHelpers.getSpecCombinationList([sku], '', [{ attValue: '颜色' }])).toMatchObject([{ specs: [''] }])
})

test('extras go along in the order of the menu, and no group without one', () => {
  expect(skuHelpers.getMaterialGroupList(extras, ['6', 5])).toEqual([
    {
      id: 1,
      materialList: [
        { num: 1, storeMpId: 5 },
        { num: 1, storeMpId: 6 },
      ],
    },
  ])
  expect(skuHelpers.getIngredientList(extras, [7])).toEqual([{ num: 1, refMpId: 7, groupId: 2, ingredientId: 70 }])
})

test('the checkout gets what is known, and the way back', async () => {
  const push = vi.fn()
  const router = { push, currentRoute: { name: 'ProductDetail', query: { mpId: '1' } } } as unknown as Router
  await skuHelpers.buy({ router, storeMpId: 1, num: 2, businessType: 10, ingredientList: [], children: [] })
  expect(minCache.get('OrderConfirmParams')).toEqual({ businessType: 10, mpList: [{ storeMpId: 1, num: 2 }] })
  expect(minCache.get('OrderConfirmBack')).toEqual({ name: 'ProductDetail', params: { mpId: '1' } })
  expect(push).toHaveBeenCalledWith({ name: 'OrderConfirm' })
})
