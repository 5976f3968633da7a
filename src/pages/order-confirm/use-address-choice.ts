import { addressUpdate } from '@/api/checkout'
import { usePageAnswer } from '@/hooks'
import { useLocationStore } from '@/store/modules/location'
import type { Session } from './use-session'

/** Where the goods go, or who picks them up, chosen on pages of their own. */
export function useAddressChoice({ info, params, put, loadForPlace }: Session) {
  const askOn = usePageAnswer('selectAddress', async (chosen) => {
    const isPerson = !!chosen.is_consignee
    const shopThere = () => void (isPerson || useLocationStore().shopAt(chosen))
    if (info.value) {
      const { receiverId, userAddressId } = params
      // Set in its turn: it goes with whatever is asked from then on, also for the next session.
      const choose = () => {
        params[isPerson ? 'receiverId' : 'userAddressId'] = chosen.id
        return { receiverId: chosen.id! }
      }
      if ((await put(addressUpdate, choose)) === 'taken') return shopThere()
      return void Object.assign(params, { receiverId, userAddressId })
    }
    shopThere()
    if (isPerson) params.receiverId = chosen.id
    await loadForPlace()
  })
  const chooseAddress = () => askOn({ name: 'MyAddress', params: { type: 'select', from: 'confirm' } })
  const choosePerson = () =>
    askOn({
      name: 'MyConsignee',
      params: { type: 'select', from: 'confirm', chooseId: info.value?.receiveAddress?.id ?? params.receiverId },
    })

  return { chooseAddress, choosePerson }
}
