import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './requests'
import { findByNewRow, findByRowMissingFromPage } from './find-outcome'
import type { Encrypted, Id, Paging } from './types'

export interface BankCard {
  id: Id
  bankName?: string
  /** Card number. All digits but the last four may be masked, since the app shows only these four. */
  bankCardNo: string
  /** Type of the card, such as "储蓄卡". */
  bankCardTypeStr?: string
}

/**
 * Bank and type of a card, found by its number. The app sends them back to `card/add`, where the server should use its
 * own data instead.
 */
export interface BankCardKind {
  id: Id
  bankName?: string
  /** Code of the bank. */
  bankNo: string
  bankCardType: Id
  bankCardTypeStr?: string
}

/** `bankCardNo` and `mobile` are sent encrypted. */
interface BankCardBinding {
  /** Id of the `BankCardKind`, which the server has found for the card number. */
  id: Id
  userId: Id
  bankCardNo: string
  mobile: string
  bankName?: string
  bankNo: string
  bankCardType: Id
  /** Proof that the member has this `mobile`, returned by `universal` in `src/api/verifi.ts`. */
  identification: string
}

const loadCards = (data: Paging) => getList<BankCard>('/membra-web/frontapi/mybankcard/card/list', data)
export const myBankCardList = (data: Paging) => loadAfterChanges('bankCard', () => loadCards(data))
/** Returns the bank and the type of a card by its number. */
export const myBankCardDetailGet = (data: { bankCardNo: Encrypted }) =>
  postRecord<BankCardKind>('/membra-web/frontapi/mybankcard/number/get', data)
/** Checks whether the card can be bound with this mobile number. If not, the service refuses the request. */
export const myBankCardCheck = (data: { bankCardNo: Encrypted; mobile: Encrypted }) =>
  minRequest.post('/membra-web/frontapi/mybankcard/card/check', data)
const loadOwnCards = async () => (await loadCards({ page: 1, limit: 100 })).data
/**
 * Binds a card. `content` is stored on the phone if the response gets lost, so it has only the last four digits of the
 * card number.
 */
export const myBankCardAdd = (data: BankCardBinding) =>
  sendOnce({
    name: 'bankCard',
    resultPage: 'MyBankCard',
    content: [data.bankNo, data.bankCardNo.slice(-4)],
    record: 'bankCard',
    send: async (options) =>
      minRequest.post(
        '/membra-web/frontapi/mybankcard/card/add',
        await encryptFields(data, 'bankCardNo', 'mobile'),
        options,
      ),
    ...findByNewRow(loadOwnCards),
  })
export const myBankCardDetail = (data: { id: Id }) =>
  getRecord<BankCard>('/membra-web/frontapi/mybankcard/card/get', data)
/** Unbinds a card. `identification` proves that the member has entered the pay password. */
export const myBankCardDetailDelete = (data: { id: Id; identification: string; userId: Id }) =>
  sendOnce({
    name: `bankCardDelete ${data.id}`,
    resultPage: 'MyBankCard',
    record: 'bankCard',
    send: (options) => minRequest.post('/membra-web/frontapi/mybankcard/card/delete', data, options),
    ...findByRowMissingFromPage(loadOwnCards, data.id),
  })
