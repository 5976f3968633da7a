import { addressUpdate, deliveryUpdate } from '@/api/checkout'
import type { Id } from '@/api/types'
import { useEventBus, usePageResult } from '@/hooks'
import { usePage } from '@/kit/pages'
import { useLocationStore } from '@/store/modules/location'
import type { CheckoutSession } from './use-checkout-session'

/** Opens the pages for choosing an address, a person or a pickup station, and changes the checkout accordingly. */
export function useAddressChoice(session: CheckoutSession) {
  const { info, mayBeOutOfSync, params, changeDestination, removeDeletedAddress, load, loadForPlace, loadOnReturn } =
    session
  const { isTop } = usePage()!

  /**
   * Reloads the checkout after an address was edited or deleted, since the server may still hold the old address. No
   * order is placed before that.
   */
  function reloadForAddressChange() {
    mayBeOutOfSync.value = true
    if (isTop.value) void load() // the shopper has already returned to the checkout
    else loadOnReturn()
  }
  useEventBus('addressChanged', reloadForAddressChange)
  useEventBus('deleted', ({ kind, id }) => {
    if (kind !== 'address') return
    void removeDeletedAddress(id)
    reloadForAddressChange()
  })

  const openChoicePage = usePageResult('selectAddress', async (chosen) => {
    const { id, is_consignee: isPerson } = chosen
    const newIds = isPerson ? { receiverId: id } : { userAddressId: id }
    if (info.value) return changeDestination(addressUpdate, { receiverId: id! }, newIds, isPerson ? undefined : chosen)
    Object.assign(params, newIds)
    if (!isPerson) void useLocationStore().shopAt(chosen)
    await loadForPlace()
  })
  const chooseOnPage = (name: 'MyAddress' | 'MyConsignee', sentId?: Id) =>
    openChoicePage({
      name,
      params: { type: 'select', from: 'confirm', chooseId: info.value?.receiveAddress?.id ?? sentId },
    })
  const chooseAddress = () => chooseOnPage('MyAddress', params.userAddressId)
  const choosePerson = () => chooseOnPage('MyConsignee', params.receiverId)

  const openStationPage = usePageResult('selfLifting', async ({ id }) => {
    const hadSession = !!params.sessionId
    if (!info.value) {
      params.userAddressId = id
      await loadForPlace()
    }
    if (info.value && hadSession)
      await changeDestination(deliveryUpdate, { pickupAddressId: id }, { userAddressId: id })
  })
  const chooseStation = () =>
    openStationPage({ name: 'MyStation', params: { from: 'confirm', hermesId: params.communityGroupHermesId } })

  return { chooseAddress, choosePerson, chooseStation }
}
