/*
 * Checks what `mendAnswer` makes of fields, which depends on their names and values together: a
 * number, NaN, nothing, or the same as before.
 */
import { expect, test } from 'vitest'
import { mendAnswer } from './mend-answer'

/**
 * `mendAnswer` changes a record in place, so the helper can hand back the one that it was given.
 */
const mended = (answer: unknown) => {
  mendAnswer(answer)
  return answer
}

test('amounts become numbers or are unknown, whatever stands around them stays as it is', () => {
  // The name decides first, then the value. couponType "1" becomes 1, but payNum is among the
  // names that stay texts and keeps its "A". A word without digits makes an amount or checkedNum
  // NaN, whereas "+5.00" contains digits without matching the pattern for numbers, so it stays a
  // text.
  const data = {
    orderCode: '261227231347000',
    paymentAmount: '12.50',
    salePriceWithTax: '007.10',
    couponType: '1',
    orderShareAmount: { amountShareCoupon: '-3' },
    bizValue: '{"price":"1.50"}',
    changeAmount: '+5.00',
    freezenAmount: '计算中',
    checkedNum: '若干',
    deposit: '待定',
    discount: '八折',
    payNum: 'A',
    sellingPoints: '["当季"]',
    sellPoint: '现摘现发',
    nextInviteLevelCount: '[]',
    mpId: '1.5',
    isReceive: '1',
    likeCount: '0',
    parentMakerNum: '800001',
    bankAccount: '121912345610201',
    title: '666',
    titlePositon: '2',
    rows: [[{ price: '1' }], '2'],
  }
  expect(mended({ data })).toEqual({
    data: {
      ...data,
      freezenAmount: NaN,
      checkedNum: NaN,
      deposit: NaN,
      paymentAmount: 12.5,
      salePriceWithTax: 7.1,
      couponType: 1,
      orderShareAmount: { amountShareCoupon: -3 },
      isReceive: 1,
      likeCount: 0,
      titlePositon: 2,
      rows: [[{ price: 1 }], '2'],
    },
  })
})

test('null fields go, wherever they stand; an empty answer and the places in a list stay', () => {
  const data = { list: null, line: { first: null, second: null }, rows: [null, { price: null, num: 1 }] }
  expect(mended({ message: null, code: null, data })).toStrictEqual({
    code: null,
    data: { line: {}, rows: [null, { num: 1 }] },
  })
  // `code` and `data` are exempt from deletion, so the null in `data` survives while the one in
  // `msg` goes.
  expect(mended({ code: '0', data: null, msg: null })).toStrictEqual({ code: '0', data: null })
})
