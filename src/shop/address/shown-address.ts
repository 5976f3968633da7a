import { salutations, type UserAddress } from '@/api/address'
import { maskMobile } from '@/utils/misc'

const titles: Record<number, string> = { [salutations.sir]: '（先生）', [salutations.madam]: '（女士）' }

/** A saved address as lists show it, with its contact half hidden. Only for the eye: what is handed on is the record. */
export function shownAddress<Address extends UserAddress>(address: Address) {
  return {
    ...address,
    mobile: maskMobile(String(address.mobile ?? '')),
    userName: (address.userName ?? '') + (titles[address.sex] ?? ''),
  }
}
