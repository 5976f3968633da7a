import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './ask'
import { byNewRow, byRowGoneFromPage } from './has-arrived'
import type { Encrypted, Id, Paging } from './types'

export interface BankCard {
  id: Id
  /** "招商银行" */
  bankName?: string
  /** Only its last four digits are shown: the others may be masked. */
  bankCardNo: string
  /** "储蓄卡" */
  bankCardTypeStr?: string
}

/** What the server knows of a card by its number, also when all of it but the last text comes back with `card/add`. */
export interface BankCardKind {
  id: Id
  bankName?: string
  /** The bank's code. */
  bankNo: string
  bankCardType: Id
  bankCardTypeStr?: string
}

/** Both numbers are sent encrypted. */
interface BankCardBinding {
  /** The kind's. */
  id: Id
  userId: Id
  bankCardNo: string
  mobile: string
  bankName?: string
  bankNo: string
  bankCardType: Id
  /** What the check of this mobile number has answered. */
  identification: string
}

export const myBankCardList = (data: Paging) => getList<BankCard>('/membra-web/frontapi/mybankcard/card/list', data)
/** Which bank a card number belongs to. */
export const myBankCardDetailGet = (data: { bankCardNo: Encrypted }) =>
  postRecord<BankCardKind>('/membra-web/frontapi/mybankcard/number/get', data)
/** Refused when the card can't be bound with this mobile number. */
export const myBankCardCheck = (data: { bankCardNo: Encrypted; mobile: Encrypted }) =>
  minRequest.post('/membra-web/frontapi/mybankcard/card/check', data)
const own = async () => (await myBankCardList({ page: 1, limit: 100 })).data
/** The whole number is on the phone only as long as the page is open: after that its end tells which card it was. */
export const myBankCardAdd = (data: BankCardBinding) =>
  sendOnce({
    name: 'bankCard',
    place: 'MyBankCard',
    content: [data.bankNo, data.bankCardNo.slice(-4)],
    send: async () =>
      minRequest.post('/membra-web/frontapi/mybankcard/card/add', await encryptFields(data, 'bankCardNo', 'mobile')),
    ...byNewRow(own),
  })
export const myBankCardDetail = (data: { id: Id }) =>
  getRecord<BankCard>('/membra-web/frontapi/mybankcard/card/get', data)
/** Unbinds the card. `identification` is what the check of the pay password has answered. */
export const myBankCardDetailDelete = (data: { id: Id; identification: string; userId: Id }) =>
  sendOnce({
    name: `bankCardDelete ${data.id}`,
    place: 'MyBankCard',
    send: () => minRequest.post('/membra-web/frontapi/mybankcard/card/delete', data),
    ...byRowGoneFromPage(own, data.id),
  })
