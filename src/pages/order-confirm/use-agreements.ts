import { computed, ref, watch } from 'vue'
import { businessTypes } from '@/api/business-type'
import type { Session } from './use-session'

export const pickupInStore = '24'

/** What the buyer has to agree to before the order can be placed. */
export function useAgreements({ info, kind }: Session) {
  /** A pre-sale's deposit that isn't given back. The buyer agrees anew to what each change has made of it. */
  const isDepositKept = computed(
    () => kind === businessTypes.deposit && info.value?.mpList[0]?.presell?.depositRefundable !== 1,
  )
  const hasAgreedToDeposit = ref(false)
  watch(info, () => (hasAgreedToDeposit.value = false), { flush: 'sync' })

  const pickup = computed(() => info.value?.deliveryList?.find(({ code }) => code === pickupInStore))
  /** In the store itself; for that the buyer agrees to its terms. */
  const isPickedUp = computed(() => {
    const { deliveryMode, deliveryList = [] } = info.value ?? {}
    const isOnlyWay = !!deliveryList.length && deliveryList.every(({ code }) => code === pickupInStore)
    return isOnlyWay || deliveryMode?.code === pickupInStore
  })
  const hasAgreedToPickup = ref(false)

  return { isDepositKept, hasAgreedToDeposit, isPickedUp, pickup, hasAgreedToPickup }
}
