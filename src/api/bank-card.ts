import { minRequest } from '@/utils/request/min-request'
import type { Encrypted, Id, PagedReply, Paging } from './types'

export interface BankCard {
  id: Id
  bankName: string
  bankCardNo: string
  bankCardTypeStr?: string
}

/** What the server knows of a card by its number. */
export interface BankCardKind {
  id: Id
  bankName: string
  bankNo: string
  bankCardType: Id
  bankCardTypeStr?: string
}

export interface BankCardBinding {
  id: Id
  userId: Id
  bankCardNo: Encrypted
  mobile: Encrypted
  bankName: string
  bankNo: string
  bankCardType: Id
  identification: string
}

export const myBankCardList = (data: Paging): Promise<PagedReply<BankCard>> =>
  minRequest.get('/membra-web/frontapi/mybankcard/card/list', data)
/** Which bank a card number belongs to. */
export const myBankCardDetailGet = (data: { bankCardNo: Encrypted }) =>
  minRequest.post<BankCardKind>('/membra-web/frontapi/mybankcard/number/get', data)
/** Refused when the card can't be bound with this mobile number. */
export const myBankCardCheck = (data: { bankCardNo: Encrypted; mobile: Encrypted }) =>
  minRequest.post('/membra-web/frontapi/mybankcard/card/check', data)
export const myBankCardAdd = (data: BankCardBinding) =>
  minRequest.post('/membra-web/frontapi/mybankcard/card/add', data)
export const myBankCardDetail = (data: { id: Id }) =>
  minRequest.get<BankCard>('/membra-web/frontapi/mybankcard/card/get', data)
/** Unbinds the card. */
export const myBankCardDetailDelete = (data: { id: Id; identification: string; userId: Id }) =>
  minRequest.post('/membra-web/frontapi/mybankcard/card/delete', data)
