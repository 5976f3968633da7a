import { salutations, type UserAddress } from '@/api/address'
import { maskMobile } from '@/utils/misc'

const titles: Record<number, string> = { [salutations.sir]: '（先生）', [salutations.madam]: '（女士）' }

/**
 * Returns a copy of a saved address for display, with its mobile number partly hidden. Only the original may be sent or
 * stored.
 */
export function toDisplayedAddress<Address extends UserAddress>(address: Address) {
  return {
    ...address,
    mobile: maskMobile(String(address.mobile ?? '')),
    userName: (address.userName ?? '') + (titles[address.sex] ?? ''),
  }
}
