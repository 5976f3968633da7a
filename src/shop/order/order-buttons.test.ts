import { expect, test } from 'vitest'
import { orderButtons } from './order-buttons'

const operations = (...keys: string[]) =>
  Object.fromEntries(keys.map((key, place) => [key, { display: true, sort: keys.length - place }]))

test.each([
  ['three', ['canDelete', 'canRecart', 'canReview'], [], ['canDelete', 'canRecart', 'canReview']],
  [
    'five',
    ['canDelete', 'canRecart', 'canReview', 'canCancel', 'canPay'],
    ['canDelete', 'canRecart'],
    ['canReview', 'canCancel', 'canPay'],
  ],
  ['what is no button', ['canUpdateServiceDate', 'canPay', 'canFly'], [], ['canPay']],
])('of %s the lowest three stand in the row', (_, keys, more, row) => {
  const hidden = { canShowInvoice: { display: false, sort: 0 } }
  expect(orderButtons({ operations: { ...operations(...keys), ...hidden } })).toEqual({ more, row })
})
