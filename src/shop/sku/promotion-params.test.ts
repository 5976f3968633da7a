/*
 * Checks how a button, a default business type and an optional promotion become the parameters for
 * the checkout, and how those for the cart depend on the cached store. The cache is emptied before
 * each test, because `cartParamsFor` reads it.
 */
import { beforeEach, expect, test } from 'vitest'
import type { HermesContext } from '@/api/product'
import { minCache } from '@/utils/min-cache'
import { cartParamsFor, checkoutPromotionParams } from './promotion-params'
import type { SkuButton } from './use-sku-choice'

beforeEach(() => void minCache.clear())

/**
 * The types are strings here, while the checkout is expected to get the subtype as the number
 * 2901.
 */
const activity = { hermesId: 7, hermesType: '2900', hermesSubType: '2901', hermesOrderCode: 'shared' }

// The last column is merged over `mainHermesId: 7`, so buying alone overrides that id with
// undefined. The promotion that is over has a type but no `hermesId`, and therefore keeps the
// default 10 instead of becoming 2.
test.each<[string, SkuButton, number, HermesContext | undefined, object]>([
  ['plain', 'buy', 10, undefined, { businessType: 10 }],
  ['for points', 'buy', 4, undefined, { businessType: 4 }],
  ['with a deposit', 'buy', 13, undefined, { businessType: 13 }],
  ['a service', 'buy', 17, undefined, { businessType: 17 }],
  ['starting a group', 'initiateCollage', 10, undefined, { businessType: 20 }],
  ['alone, of a group offer', 'oneCollage', 10, undefined, { businessType: 10, mainHermesId: undefined }],
  [
    'joining a group',
    'confirm',
    10,
    { hermesId: 7, hermesType: 2100, groupBuyCode: 'G1' },
    { businessType: 20, groupBuyCode: 'G1' },
  ],
  ['a trial', 'confirm', 10, { hermesId: 7, hermesType: 2500 }, { businessType: 6 }],
  [
    'in a community group',
    'buy',
    10,
    activity,
    { businessType: 2, communityGroupHermesId: 7, hermesSubType: 2901, hermesOrderCode: 'shared' },
  ],
  ['a promotion that is over', 'buy', 10, { hermesType: 2900 }, { businessType: 10 }],
])('the checkout gets the right terms for a purchase: %s', (_, button, defaultBusinessType, hermes, expected) => {
  expect(checkoutPromotionParams(button, defaultBusinessType, 7, hermes)).toEqual({ mainHermesId: 7, ...expected })
})

test('goods are added to the cart of the current store or neighbours’ purchase', () => {
  expect(cartParamsFor()).toMatchObject({ businessType: 1 })
  minCache.set('appInfo', { domainMode: 2 })
  minCache.set('store', { storeId: 3 })
  expect(cartParamsFor()).toMatchObject({ businessType: 5, refId: 3 })
  // The store is still cached at this point, so the activity takes precedence over it: `refId` is
  // 7, not 3.
  expect(cartParamsFor(activity)).toEqual({ businessType: 2, refId: 7, hermesOrderCode: 'shared' })
})
