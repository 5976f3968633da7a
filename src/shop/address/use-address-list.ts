import * as addressApi from '@/api/address'
import type { Id, PositionInfo } from '@/api/types'
import { withoutMemberData } from '@/store/place'
import { useLocationStore } from '@/store/modules/location'
import { confirm } from '@/store/modules/modal'
import { events } from '@/utils/events'
import { useRemoveDeletedRows } from '@/hooks/use-remove-deleted-rows'
import { usePagedList } from '@/hooks/use-paged-list'
import { getMapInfo, setMapInfo } from '@/store/shop'
import { forSameUser } from '@/utils/current-user'
import { sameId } from '@/utils/same-id'
import { sendInTurn } from '@/utils/send-in-turn'

/** List of delivery addresses or of persons who pick up goods, with functions to delete one or make it the default. */
export function useAddressList(load: () => Promise<{ data: addressApi.UserAddress[] }>) {
  const list = usePagedList(load, { isWhole: true })
  useRemoveDeletedRows('address', list)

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
          await sendInTurn(
            'address',
            forSameUser(() => addressApi.addressDefaultUpdate({ id })),
          )
          placeBefore = chosen
        } catch (refusal) {
          if (isShoppingPlace(id)) void shopAt(placeBefore)
          throw refusal
        } finally {
          runningChanges--
        }
      },
    )
  }

  async function confirmAndDelete({ id }: addressApi.UserAddress) {
    if (!(await confirm({ content: '确定删除地址吗？' }))) return
    const saved = list.items
    await list.change(
      saved.filter((row) => row.id !== id),
      () => deleteAddress(id, saved),
    )
  }

  return { list, makeDefault, confirmAndDelete }
}

/**
 * Deletes an address. If the app shows prices and stock for it, they change at once to those for the default address,
 * since the next order goes there. Without a default address, one in the same city is preferred.
 */
export async function deleteAddress(id: Id, saved: addressApi.UserAddress[]) {
  const place = getMapInfo()
  const others = saved.filter((row) => !sameId(row.id, id))
  const isInCity = ({ cityCode }: addressApi.UserAddress) => sameId(cityCode, place.cityCode)
  const next = isShoppingPlace(id) && (others.find(({ isDefault }) => isDefault) ?? others.find(isInCity) ?? others[0])
  if (next) void useLocationStore().shopAt(next)
  else if (isShoppingPlace(id)) setMapInfo(withoutMemberData(place))
  try {
    await sendInTurn(
      'address',
      forSameUser(() => addressApi.addressDelete({ id })),
    )
  } catch (refusal) {
    if (next && isShoppingPlace(next.id)) setMapInfo(place)
    throw refusal
  }
  events.emit('deleted', { kind: 'address', id })
}

export const isShoppingPlace = (id: Id) => sameId(getMapInfo().id, id)
