/*
 * Keeps the members' delivery addresses and pickup persons in one shared list, told apart by
 * `isPickup`. Requests pass through `readAddress` before anything is stored, and `addressRow`
 * turns stored entries into the form the app receives. Access by id goes through `ownAddress`,
 * which limits it to the member's own entries.
 */
import type { UserAddress } from '@/api/address'
import { sameId } from '@/utils/same-id'
import { decryptMobile } from '../identity'
import { needsLogin, refuse, defineServices, type Call } from '../service'
import {
  addresses,
  addressesOf,
  dropRows,
  nextId,
  placeOfDistrict,
  regionByCode,
  type Address,
  type Member,
} from '../world'

/** Value of `type` for pickup persons, who are saved like addresses. */
const pickupType = 2

export function addressRow(address: Address): UserAddress {
  // Takes out `memberId` so that it isn't sent, along with the fields that are renamed or
  // converted below.
  const { memberId: _, isPickup, regionCode, label, isDefault, ...shown } = address
  // The `!` relies on `readAddress` storing only codes it has found. Pickup persons have no region
  // code and get empty region texts.
  const place = regionCode ? placeOfDistrict(regionByCode(regionCode)!) : undefined
  const regionCodeText = (region?: { code: number }) => (region ? String(region.code) : '')
  return {
    ...shown,
    provinceCode: regionCodeText(place?.province),
    provinceName: place?.province.name ?? '',
    cityCode: regionCodeText(place?.city),
    cityName: place?.city.name ?? '',
    regionCode: regionCodeText(place?.district),
    regionName: place?.district.name ?? '',
    addressLabel: label,
    isDefault: isDefault ? 1 : 0,
    type: isPickup ? pickupType : undefined,
  }
}

function ownAddress(member: Member, id: unknown) {
  const address = addresses.find((address) => address.memberId === member.id && sameId(address.id, id))
  // Another member's address is refused like a missing one, so that nobody learns which ids exist.
  if (!address) throw refuse('地址不存在')
  return address
}

/** Reads an address from the request and refuses invalid fields. The server must not rely on the app's own checks. */
function readAddress(body: Call['body'], isPickup: boolean): Omit<Address, 'id' | 'memberId'> {
  // A missing field becomes an empty text, so the checks below treat it like a blank one.
  const trimmedField = (field: string) => String(body[field] ?? '').trim()
  const [userName, detailAddress, label] = ['userName', 'detailAddress', 'addressLabel'].map(trimmedField)
  if (!userName || userName.length > 20) throw refuse('请输入收货人姓名')
  const mobile = decryptMobile(body.mobile)
  // Any value other than 1 or 2 is stored as 0.
  const sex = [1, 2].find((sex) => sex === Number(body.sex)) ?? 0
  const contact = { isPickup, userName, mobile, sex, isDefault: Number(body.isDefault) === 1 }
  // Pickup persons need only a contact, so they skip the address checks.
  if (isPickup) return { ...contact, detailAddress: '', label: '' }

  const region = regionByCode(body.regionCode)
  // Only a district, level 3, will do. An unknown code gives `undefined` and is refused here, too.
  if (region?.level !== 3) throw refuse('请选择地区')
  if (!detailAddress || detailAddress.length > 100) throw refuse('请填写详细地址')
  if (label.length > 5) throw refuse('标签最多5个字')
  return {
    ...contact,
    regionCode: region.code,
    detailAddress,
    label,
    latitude: Number(body.latitude) || undefined,
    longitude: Number(body.longitude) || undefined,
  }
}

/** Makes this address the member's default. Delivery addresses and pickup persons each have a default of their own. */
function makeDefault(chosen: Address) {
  // Sets the flag on each entry of the same kind, which clears the previous default in the same
  // pass.
  for (const address of addressesOf(chosen.memberId, chosen.isPickup)) address.isDefault = address === chosen
}

export default defineServices({
  'GET /crm-web/frontapi/myaddress/address/list': needsLogin(({ member }) => addressesOf(member.id).map(addressRow)),
  'GET /crm-web/frontapi/myaddress/address/extract/list': needsLogin(({ member }) =>
    addressesOf(member.id, true).map(addressRow),
  ),
  'GET /crm-web/frontapi/myaddress/address/get': needsLogin(({ member, query }) =>
    addressRow(ownAddress(member, query.id)),
  ),

  'POST /crm-web/frontapi/myaddressset/address/add': needsLogin(({ member, body }) => {
    // An invalid field throws while this object is being built, so nothing is added to the list.
    const address = {
      id: nextId(addresses),
      memberId: member.id,
      ...readAddress(body, Number(body.type) === pickupType),
    }
    addresses.push(address)
    // Comes after the push because `makeDefault` works on the saved entries.
    if (address.isDefault) makeDefault(address)
    return address.id
  }),
  'POST /crm-web/frontapi/myaddressset/address/update': needsLogin(({ member, body }) => {
    const address = ownAddress(member, body.id)
    // The saved row supplies fields the request omits, such as the label, and its `isDefault` of 1
    // or 0 reads back correctly. The kind comes from the saved entry, so a `type` in the request
    // can't change it. A latitude of `null` becomes `undefined`, which `Object.assign` still
    // copies over the old value.
    Object.assign(address, readAddress({ ...addressRow(address), ...body }, !!address.isPickup))
    if (address.isDefault) makeDefault(address)
  }),
  'POST /crm-web/frontapi/myaddress/address/default/add': needsLogin(({ member, body }) =>
    makeDefault(ownAddress(member, body.id)),
  ),
  'POST /crm-web/frontapi/myaddress/address/delete': needsLogin(({ member, body }) => {
    const address = ownAddress(member, body.id)
    dropRows(addresses, (row) => row === address)
  }),
})
