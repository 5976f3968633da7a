/*
 * Checks which coupons `isExcludedByChosen` rules out, first for coupons of the platform, then for
 * those of stores, where the number of stores in the checkout matters too.
 */
import { expect, test } from 'vitest'
import { isExcludedByChosen } from './coupon-rules'

const platformCoupon = (couponType: number, checked = false) => ({ couponType, scope: 1, checked })
const storeCoupon = (storeIdList: string[], checked = false) => ({ couponType: 0, scope: 2, storeIdList, checked })

test('only one platform coupon for goods can be chosen, but one for freight with it', () => {
  const chosen = platformCoupon(0, true)
  expect(isExcludedByChosen(platformCoupon(0), [chosen], 1)).toBe(true)
  expect(isExcludedByChosen(platformCoupon(1), [chosen], 1)).toBe(false)
  expect(isExcludedByChosen(storeCoupon(['A']), [chosen], 1)).toBe(false)
  expect(isExcludedByChosen(chosen, [chosen], 1)).toBe(false)
})

// With two stores, chosen A and B leave no room for another B, since two rivals cover one store
// each. Chosen AB doesn't exclude A, as B isn't among its stores.
test.each([
  ['A', 'A', 1, true],
  ['A', 'B', 1, true],
  ['A', 'A', 2, true],
  ['A', 'AB', 2, true],
  ['A', 'B', 2, false],
  ['A B', 'B', 2, true],
  ['AB', 'A', 2, false],
])(
  'with coupons for stores %s chosen, a coupon for %s is disabled in a checkout of %i stores: %s',
  (chosen, storeIds, count, isExcluded) => {
    // A space separates coupons and each letter is a store: `A B` means two coupons, `AB` one
    // coupon for two stores.
    const others = chosen.split(' ').map((ids) => storeCoupon([...ids], true))
    expect(isExcludedByChosen(storeCoupon([...storeIds]), others, count)).toBe(isExcluded)
  },
)
