/*
 * Pins down what `normalizeResponse` does to a field, which depends on both its name and its
 * value. The tests cover texts that become numbers, fields that are removed and the settings of a
 * block. Because records are changed in place, a response that also serves as the expected value
 * is cloned first.
 */
import { expect, test } from 'vitest'
import { normalizeResponse } from './normalize-response'

const normalized = (response: unknown) => {
  normalizeResponse(response)
  return response
}

test('texts become numbers in fields for amounts, or NaN if they can’t be read', () => {
  // As an amount, "007.10" becomes 7.1, but the kind "01" keeps its leading zero and so stays a
  // text. `discount` has a number's name, yet "八折" doesn't become `NaN`, since
  // `isUsedInCalculations` is false for that name.
  const data = {
    orderCode: '261227231347000',
    paymentAmount: '12.50',
    salePriceWithTax: '007.10',
    couponType: '1',
    bankCardType: '01',
    coupon: '0',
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
    operations: { canPay: { display: '0', sort: '3' } },
    parentMakerNum: '800001',
    bankAccount: '121912345610201',
    reasons: { PRICE: '价格有点贵', NUM: '数量选错了' },
    title: '666',
    titlePositon: '2',
    rows: [[{ price: '1' }], '2'],
    headPicUrl: '//img.example.com/a.png',
    pictures: ['//img.example.com/a.png', '//@小明 好看'],
  }
  expect(normalized({ data: structuredClone(data) })).toEqual({
    data: {
      ...data,
      freezenAmount: NaN,
      checkedNum: NaN,
      deposit: NaN,
      paymentAmount: 12.5,
      salePriceWithTax: 7.1,
      couponType: 1,
      coupon: 0,
      orderShareAmount: { amountShareCoupon: -3 },
      isReceive: 1,
      likeCount: 0,
      operations: { canPay: { display: 0, sort: 3 } },
      titlePositon: 2,
      rows: [[{ price: 1 }], '2'],
      headPicUrl: 'https://img.example.com/a.png',
      pictures: ['https://img.example.com/a.png', '//@小明 好看'],
    },
  })
})

test('empty fields are removed at every depth, but neither the entries of lists nor empty data of the whole response', () => {
  // `line` goes as well: its own fields are removed first, which leaves an empty record.
  const none = {
    list: null,
    line: { first: null, last: {} },
    presell: {},
    text: '',
    id: 0,
    refId: '0',
    skuId: 0,
    parentMakerNum: '0',
    makerNum: 0,
    orderCode: '0',
  }
  // `errorCode` keeps its 0 because it counts as a number, not as an id. `valid` ends in "id", but
  // not in "Id".
  const some = {
    errorCode: 0,
    attValueVCode: '0',
    sortTypeCode: 0,
    num: 0,
    isOpen: false,
    rows: [],
    ids: [0],
    valid: 0,
  }
  expect(
    normalized({ message: '', code: '', data: { ...none, ...some, rows: [null, none, { ...none, num: 1 }] } }),
  ).toEqual({
    code: '',
    data: { ...some, rows: [null, {}, { num: 1 }] },
  })
  for (const data of [null, '', {}, 0])
    expect(normalized({ code: '0', data, msg: null })).toStrictEqual({ code: '0', data })
})

// The exception reaches every depth below `templateVariable`, here a record in a list.
test('an empty text among the settings of a block stays', () => {
  const block = { id: 7, templateVariable: { goodsBorderRadius: '', list: [{ title: '' }] } }
  expect(normalized({ data: structuredClone(block) })).toEqual({ data: block })
})
