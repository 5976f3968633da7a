import * as addressApi from '@/api/address'
import type { Id, PositionInfo } from '@/api/types'
import { withoutMemberData } from '@/store/place'
import { useLocationStore } from '@/store/modules/location'
import { confirm } from '@/store/modules/modal'
import { assertSameUser, currentUser } from '@/utils/current-user'
import { events } from '@/utils/events'
import { useRowChanges } from '@/hooks/use-row-changes'
import { usePagedList } from '@/hooks/use-paged-list'
import { getMapInfo, latestPlaceChoice, setMapInfo } from '@/store/shop'
import { minCache } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'
import { loadInTime } from '@/utils/sending'

/**
 * Loads a list of delivery addresses, or of persons who pick up goods. The returned functions delete an entry or make
 * it the default.
 */
export function useAddressList(load: () => Promise<{ data: addressApi.UserAddress[] }>) {
  const list = usePagedList(load, { isWhole: true })
  useRowChanges('address', list)

  /**
   * Place for which the app showed prices and stock before the default address changed. The app returns to this place
   * if the change can't be saved.
   */
  let placeBefore: PositionInfo
  let runningChanges = 0
  function makeDefault(chosen: addressApi.UserAddress) {
    const { id, provinceCode } = chosen
    const { shopAt } = useLocationStore()
    return list.change(
      list.items.map((row) => ({ ...row, isDefault: row.id === id ? 1 : 0 })),
      async () => {
        if (!runningChanges++) placeBefore = getMapInfo()
        // Shows prices and stock for the new default address at once, since the next order usually goes there. A person
        // who picks up goods has no `provinceCode`.
        if (provinceCode) void shopAt(chosen)
        try {
          await addressApi.addressDefaultUpdate({ id })
          placeBefore = chosen
        } catch (refusal) {
          if (isShoppingPlace(id)) void shopAt(placeBefore, latestPlaceChoice)
          throw refusal
        } finally {
          runningChanges--
        }
      },
    )
  }

  async function confirmAndDelete({ id }: addressApi.UserAddress) {
    if (!(await confirm({ content: '确定删除地址吗？' }))) return
    await list.change(
      list.items.filter((row) => row.id !== id),
      () => deleteAddress(id),
    )
  }

  return { list, makeDefault, confirmAndDelete }
}

/**
 * Returns the address for which the app shows prices and stock after the previous one was deleted. An address in the
 * same city comes first, since the goods in the cart may not be sold elsewhere.
 */
export async function findNextAddress(): Promise<addressApi.UserAddress | undefined> {
  const by = currentUser()
  const { latitude, longitude } = minCache.get('position') ?? {}
  const { data } = await addressApi.addressList({ latitude, longitude })
  assertSameUser(by) // the next shopper on this phone mustn't get the member's address
  const { cityCode } = getMapInfo()
  const inCity = data.filter((address) => sameId(address.cityCode, cityCode))
  const suitable = inCity.length ? inCity : data
  return suitable.find(({ isDefault }) => isDefault) ?? suitable[0]
}

/**
 * Deletes an address. If the app shows prices and stock for this address, it changes to the one that `findNextAddress`
 * returns.
 */
export async function deleteAddress(id: Id) {
  await addressApi.addressDelete({ id })
  if (isShoppingPlace(id)) {
    const choice = latestPlaceChoice
    setMapInfo(withoutMemberData(getMapInfo()), choice)
    const search = findNextAddress().then((next) => next && void useLocationStore().shopAt(next, choice))
    await loadInTime(() => search, 15_000)
  }
  events.emit('deleted', { kind: 'address', id })
}

export const isShoppingPlace = (id: Id) => sameId(getMapInfo().id, id)
