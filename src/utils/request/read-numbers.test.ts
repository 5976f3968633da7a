/*
 * Checks that `readNumbers` changes the JSON text itself, before it is parsed, and chooses fields
 * by their names.
 */
import { expect, test } from 'vitest'
import { readNumbers } from './read-numbers'

test('amounts become numbers, whatever stands around them stays as it is', () => {
  // Stringifying puts backslashes before the quotes inside `bizValue` and `content`, so the
  // pattern can't match the prices there. `parentMakerNum` ends like a number's name but is
  // excepted, and "+5.00" fails to match because of its sign.
  const text = JSON.stringify({
    data: {
      orderCode: '261227231347000',
      paymentAmount: '12.50',
      salePriceWithTax: '007.10',
      memberPrice: null,
      couponType: '1',
      orderShareAmount: { amountShareCoupon: '-3' },
      bizValue: '{"price":"1.50"}',
      content: '"price":"1.50"',
      changeAmount: '+5.00',
      mpId: '1.5',
      isReceive: '1',
      likeCount: '0',
      parentMakerNum: '800001',
      bankAccount: '121912345610201',
      title: '666',
      titlePositon: '2',
    },
  })
  expect(JSON.parse(readNumbers(text)).data).toEqual({
    orderCode: '261227231347000',
    paymentAmount: 12.5,
    salePriceWithTax: 7.1,
    memberPrice: null,
    couponType: 1,
    orderShareAmount: { amountShareCoupon: -3 },
    bizValue: '{"price":"1.50"}',
    content: '"price":"1.50"',
    changeAmount: '+5.00',
    mpId: '1.5',
    isReceive: 1,
    likeCount: 0,
    parentMakerNum: '800001',
    bankAccount: '121912345610201',
    title: '666',
    titlePositon: 2,
  })
})
