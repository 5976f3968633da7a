import { salutations, type UserAddress } from '@/api/address'
import { maskMobile } from '@/utils/misc'

const titles: Record<number, string> = { [salutations.sir]: '（先生）', [salutations.madam]: '（女士）' }

/**
 * Returns a saved address for display, with its mobile number partly hidden. Send or store the original record instead.
 */
export function toDisplayedAddress<Address extends UserAddress>(address: Address) {
  return {
    ...address,
    mobile: maskMobile(String(address.mobile ?? '')),
    userName: (address.userName ?? '') + (titles[address.sex] ?? ''),
  }
}
