import { computed, shallowRef } from 'vue'
import type { UserAddress } from '@/api/address'
import { addressUpdate, deliveryUpdate, type CheckoutInfo } from '@/api/checkout'
import type { Id, PositionInfo } from '@/api/types'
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
   * Reloads the checkout after an address was edited or deleted, since the server may still hold the old address. The
   * order can be placed only after this reload.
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

  /** Address or person that was chosen last, until the server has accepted or refused the choice. */
  const unsavedReceiver = shallowRef<CheckoutInfo['receiveAddress']>()
  /** Address, or person who picks up the goods, as the shopper has chosen last. */
  const receiver = computed(() => unsavedReceiver.value ?? info.value?.receiveAddress)

  async function changeReceiver(chosen: PositionInfo & { is_consignee?: boolean }) {
    const { id, is_consignee: isPerson } = chosen
    const newIds = isPerson ? { receiverId: id } : { userAddressId: id }
    if (info.value) return changeDestination(addressUpdate, { receiverId: id! }, newIds, isPerson ? undefined : chosen)
    Object.assign(params, newIds)
    if (!isPerson) void useLocationStore().shopAt(chosen)
    await loadForPlace()
  }
  const openChoicePage = usePageResult('selectAddress', async (chosen) => {
    unsavedReceiver.value = chosen as UserAddress
    await changeReceiver(chosen).finally(() => {
      if (unsavedReceiver.value === chosen) unsavedReceiver.value = undefined
    })
  })
  const chooseOnPage = (name: 'MyAddress' | 'MyConsignee', sentId?: Id) =>
    openChoicePage({ name, params: { type: 'select', from: 'confirm', chooseId: receiver.value?.id ?? sentId } })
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

  return { receiver, chooseAddress, choosePerson, chooseStation }
}
