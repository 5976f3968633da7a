import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue, postValue } from './requests'
import { withResponseFromRow, findByMissingRow, findByNewRow } from './find-outcome'
import type { Area, CodeOf, Id } from './types'

/** Types of saved addresses. Delivery addresses have none. */
export const addressTypes = { pickupPerson: 2 } as const
/** Titles of a person, as in "Mr" and "Ms". 0 means that the member hasn't chosen one. */
export const salutations = { sir: 1, madam: 2 } as const

/**
 * A saved delivery address, or a person who picks up the member's orders. For such a person, the fields of the address
 * are empty.
 */
export interface UserAddress {
  id: Id
  userName: string
  sex: CodeOf<typeof salutations>
  /** Complete mobile number, since the form is filled with it. The app masks the number in lists. */
  mobile: string
  provinceCode: string
  provinceName?: string
  cityCode: string
  cityName?: string
  regionCode?: string
  regionName?: string
  detailAddress?: string
  addressLabel?: string
  /** 1 if this is the default delivery address, or the default pickup person. */
  isDefault: number
  latitude?: number
  longitude?: number
  type?: CodeOf<typeof addressTypes>
}

/** `mobile` is sent encrypted. */
interface AddressForm extends Partial<Omit<UserAddress, 'latitude' | 'longitude'>> {
  userName: string
  mobile: string
  isDefault: number
  /**
   * Chosen province, city and district, in this order. The fields from `provinceCode` to `regionName` contain the same
   * data.
   */
  selectCity: Area[]
  /** Latitude of the address. Null if unknown, which deletes an earlier latitude on the server. */
  latitude?: number | null
  /** Longitude of the address. Null if unknown, which deletes an earlier longitude on the server. */
  longitude?: number | null
}

const loadAddresses = (where = {}) => getList<UserAddress>('/crm-web/frontapi/myaddress/address/list', where)
export const addressList = (where: { latitude?: number; longitude?: number }) =>
  loadAfterChanges('address', () => loadAddresses(where))
const loadPickupPersons = () => getList<UserAddress>('/crm-web/frontapi/myaddress/address/extract/list')
/** Returns the people who may pick up the member's orders. */
export const extractList = () => loadAfterChanges('address', loadPickupPersons)
/** Returns one delivery address or pickup person. */
export const getMemberDetail = (data: { id: Id }) =>
  loadAfterChanges('address', () => getRecord<UserAddress>('/crm-web/frontapi/myaddress/address/get', data))
const addressRoot = '/crm-web/frontapi/myaddressset/address'
export const addressAdd = (data: AddressForm) =>
  sendOnce({
    name: `address ${data.type ?? ''}`,
    resultPage: data.type === addressTypes.pickupPerson ? 'MyConsignee' : 'MyAddress',
    content: data,
    record: 'address',
    send: async (options) => postValue<Id>(`${addressRoot}/add`, await encryptFields(data, 'mobile'), options),
    isWhole: ({ data }) => data,
    ...withResponseFromRow(
      findByNewRow(async () => (await (data.type ? loadPickupPersons() : loadAddresses())).data),
      ({ id }) => ({ data: id }),
    ),
  })
export const addressUpdate = (data: AddressForm & { id: Id }) =>
  sendWithRetry(async (options) => {
    const body = await encryptFields(data, 'mobile')
    return minRequest.post(`${addressRoot}/update`, body, { ...options, noFormHasValue: true })
  }, 'address')
export const addressDelete = (data: { id: Id }) =>
  sendOnce({
    name: `delete address ${data.id}`,
    record: 'address',
    send: (options) => minRequest.post('/crm-web/frontapi/myaddress/address/delete', data, options),
    ...findByMissingRow(async () => {
      const [{ data: places }, { data: people }] = await Promise.all([loadAddresses(), loadPickupPersons()])
      return [...places, ...people]
    }, data.id),
  })
export const addressDefaultUpdate = (data: { id: Id }) =>
  postWithRetry('/crm-web/frontapi/myaddress/address/default/add', data, { record: 'address' })
export const addressLastestGet = () => getRecord<UserAddress>('/crm-web/frontapi/myaddress/address/lastest/get')
export const deliveryGet = (data: object) => getValue('/crm-web/frontapi/myaddress/delivery/get', data)
