/*
 * Checks how the operations of an order are divided between the row of three buttons and the menu.
 */
import { expect, test } from 'vitest'
import { orderButtons } from './order-buttons'

/**
 * Gives the first key the highest sort number, so three keys get 3, 2 and 1. `orderButtons` sorts
 * downwards and must therefore return the keys in the order given here.
 */
const sortedOperations = (...keys: string[]) =>
  Object.fromEntries(keys.map((key, index) => [key, { display: true, sort: keys.length - index }]))

test.each([
  ['three', ['canDelete', 'canRecart', 'canReview'], [], ['canDelete', 'canRecart', 'canReview']],
  [
    'five',
    ['canDelete', 'canRecart', 'canReview', 'canCancel', 'canPay'],
    ['canDelete', 'canRecart'],
    ['canReview', 'canCancel', 'canPay'],
  ],
  ['what is no button', ['canUpdateServiceDate', 'canPay', 'canFly'], [], ['canPay']],
])(
  'an order shows the three buttons with the lowest sort numbers, and the others in a menu: %s',
  (_, keys, more, row) => {
    // With sort number 0 this button would take the last place in the row if `display` were
    // ignored.
    const hidden = { canShowInvoice: { display: false, sort: 0 } }
    expect(orderButtons({ operations: { ...sortedOperations(...keys), ...hidden } })).toEqual({ more, row })
  },
)
