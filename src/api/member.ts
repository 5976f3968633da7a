import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import type { Area, Encrypted, Id } from './types'

export interface UserProfile {
  birthday: string
  constellation: string
  headPicUrl: string
  nickname: string
  /** 0 male, 1 female, 3 not told. */
  sex: number
  signature: string
}

export interface UserInfo extends UserProfile {
  id: Id
  mobile?: string
  [field: string]: unknown
}

export interface MemberBaseInfo {
  headPicUrl: string
  nickName: string
  signature: string
  /** The shopper and this member follow each other. */
  mutual: boolean
}

export interface PasswordUpdate {
  password: Encrypted
  confirmPassword: Encrypted
  identification: string
  mobile: Encrypted
}

/** A delivery address or, with `type` 2, a person who picks orders up. */
export interface UserAddress {
  id: Id
  userName: string
  /** 0 not told, 1 先生, 2 女士. */
  sex: number
  mobile: string
  provinceCode: string
  provinceName: string
  cityCode: string
  cityName: string
  regionCode: string
  regionName: string
  detailAddress: string
  addressLabel?: string
  isDefault: number
  latitude?: number
  longitude?: number
  type?: number
}

/** Is saved with the mobile number encrypted. */
export interface AddressForm extends Partial<Omit<UserAddress, 'latitude' | 'longitude'>> {
  userName: string
  mobile: Encrypted
  isDefault: number
  selectCity: Area[]
  latitude?: number | null
  longitude?: number | null
}

export interface FavoriteCount {
  articleCount: number
  footStepCount: number
  productCount: number
  storeCount: number
}

export interface NotifySetting {
  type: Id
  name: string
  desc: string
  isOn: boolean | number
}

export const password = (data: PasswordUpdate) => minRequest.post('/membra-web/frontapi/member/password/update', data)
/** Sets a forgotten password anew. */
export const passwordLogout = (data: PasswordUpdate) =>
  minRequest.post('/membra-web/frontapi/member/password/logout/update', data)
/** Changes the mobile number. */
export const modile = (data: { mobile: Encrypted; captchas: string; identification?: string }) =>
  minRequest.post('/membra-web/frontapi/member/modile/update', data)
export const infoUpdate = (data: Partial<UserProfile>) => minRequest.post('/crm-web/frontapi/member/info/update', data)
export const infoGet = (options?: RequestOptions) =>
  minRequest.get<UserInfo>('/crm-web/frontapi/member/info/get', {}, options)
/** What everybody may know of a member. */
export const baseInfo = (data: { userId: Id }) =>
  minRequest.get<MemberBaseInfo>('/membra-web/frontapi/member/base/info/get', data)
/** The e-mail address of a number's member, for who isn't logged in. */
export const infoEmailLogout = (data: { mobile: Encrypted }) =>
  minRequest.get<{ email: string }>('/crm-web/frontapi/member/info/email/logout/get', data)
export const passwordPayUpdate = (data: {
  payPassword: Encrypted
  confirmPayPassword: Encrypted
  identification: string
}) => minRequest.post('/membra-web/frontapi/member/password/pay/update', data)
/** Whether there is a pay password. */
export const passwordPayGet = () =>
  minRequest.get<{ hasSet: boolean | number }>('/crm-web/frontapi/member/password/pay/get')

/** How much the member keeps. */
export const favoriteCount = () => minRequest.get<FavoriteCount>('/crm-web/frontapi/member/favorite/count/get')

export const configNotifyList = () => minRequest.get<NotifySetting[]>('/crm-web/frontapi/member/config/notify/list')
export const configNotifyUpdate = (data: { type: Id; isOn: 0 | 1 }) =>
  minRequest.post('/crm-web/frontapi/member/config/notify/update', data)

export async function addressList(where: { latitude?: number; longitude?: number }) {
  const reply = await minRequest.get<UserAddress[] | null>('/crm-web/frontapi/myaddress/address/list', where)
  return { ...reply, data: reply.data ?? [] } // an empty list comes as null
}
/** One delivery address, whatever the name says. */
export const getMemberDetail = (data: { id: Id }) =>
  minRequest.get<UserAddress>('/crm-web/frontapi/myaddress/address/get', data)
export const addressAdd = (data: AddressForm) => minRequest.post<Id>('/crm-web/frontapi/myaddressset/address/add', data)
/** Empty fields are sent too, or a label that the member has cleared would stay. */
export const addressUpdate = (data: AddressForm & { id: Id }) =>
  minRequest.post('/crm-web/frontapi/myaddressset/address/update', data, { noFormHasValue: true })
export const addressDelete = (data: { id: Id }) => minRequest.post('/crm-web/frontapi/myaddress/address/delete', data)
export const addressDefaultUpdate = (data: { id: Id }) =>
  minRequest.post('/crm-web/frontapi/myaddress/address/default/add', data)
export const addressLastestGet = () => minRequest.get<UserAddress>('/crm-web/frontapi/myaddress/address/lastest/get')
/** The member's pickup persons. */
export const extractList = () => minRequest.get<UserAddress[]>('/crm-web/frontapi/myaddress/address/extract/list')
export const deliveryGet = (data: object) => minRequest.get('/crm-web/frontapi/myaddress/delivery/get', data)
