import { digest } from '@/utils/current-user'
import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord } from './requests'
import { receiptChannelTypes } from './codes/account'
import { findByMissingRow, findByNewRow } from './find-outcome'
import type { CodeOf, Id } from './types'

/**
 * An account to which commission and income from sharing are paid out. A maker's own income goes to the bank account in
 * the maker's papers instead.
 */
export interface ReceiptChannel {
  id: Id
  type: CodeOf<typeof receiptChannelTypes>
  /**
   * Number of the account. The app shows the number unchanged, so the service may mask all but the last four digits.
   */
  accountNo: string
  /** Real name of the account's holder. */
  accountName?: string
  /** Whether withdrawals are paid to this account unless the member chooses another one. */
  isDefault: boolean
  // Fields of a bank card. The region is the place where the account was opened.
  bankName?: string
  branchName?: string
  identityCardNo?: string
  bankMobile?: string
  provinceCode?: string
  provinceName?: string
  cityCode?: string
  cityName?: string
  areaCode?: string
  areaName?: string
}

const loadAccounts = () => getList<ReceiptChannel>('/fintra-web/frontapi/receiptchannel/get')
/** Returns the accounts to which the member's withdrawals can be paid. */
export const get = () => loadAfterChanges('channel', loadAccounts)
export const defaultGet = () => getRecord<ReceiptChannel>('/fintra-web/frontapi/receiptchannel/default/get')
/** Returns the types of accounts on offer. Includes types of which the member already has an account. */
export const typeGet = () => getList<ReceiptChannel['type']>('/fintra-web/frontapi/receiptchannel/type/get')
const loadOwnAccounts = async () => (await loadAccounts()).data
/**
 * Recognises a new account by its type and its last digits, too, since the member may have added another one meanwhile.
 */
const findNewAccount = (type: ReceiptChannel['type'], lastDigits = '') =>
  findByNewRow(async () =>
    (await loadOwnAccounts()).filter(
      (account) => account.type === type && String(account.accountNo).endsWith(lastDigits),
    ),
  )
/**
 * Adds an account for withdrawals. No field is encrypted. A member can have three bank cards, and one account of each
 * other type. The first account becomes the default.
 * The phone stores codes of `name` and `content`. A bank card's number can't be guessed from them: `name` contains only
 * its last digits, and the code of `content` is too short.
 */
export function add(data: Omit<ReceiptChannel, 'id' | 'isDefault'>) {
  const lastDigits = data.type === receiptChannelTypes.bankCard ? data.accountNo.slice(-4) : ''
  return sendOnce({
    name: `channel ${data.type} ${lastDigits}`,
    resultPage: 'MyDistributionChannel',
    content: digest(JSON.stringify(data)).slice(-3),
    record: 'channel',
    send: (options) => minRequest.post('/fintra-web/frontapi/receiptchannel/add', data, options),
    ...findNewAccount(data.type, lastDigits),
    earlierMessage: '您上次的账户已添加',
  })
}
export const del = (data: { id: Id }) =>
  sendOnce({
    name: `channelDelete ${data.id}`,
    resultPage: 'MyDistributionChannel',
    record: 'channel',
    send: (options) => minRequest.post('/fintra-web/frontapi/receiptchannel/delete', data, options),
    ...findByMissingRow(loadOwnAccounts, data.id),
  })
/** Makes an account the default for withdrawals. */
export const defaultAdd = (data: { id: Id }) =>
  postWithRetry('/fintra-web/frontapi/receiptchannel/default/add', data, { record: 'channel' })
/**
 * Adds a WeChat account for withdrawals. `openId` is the id that WeChat has given to the phone. `userId` is the
 * member's id.
 */
export const accountSignAdd = (data: { userId: Id; openId: string; type: typeof receiptChannelTypes.wechat }) =>
  sendOnce({
    name: 'channel',
    resultPage: 'MyDistributionChannel',
    content: [data.type],
    record: 'channel',
    send: (options) => minRequest.post('/fintra-web/frontapi/receiptchannel/sign/add', data, options),
    ...findNewAccount(data.type),
  })
