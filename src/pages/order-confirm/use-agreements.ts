import { computed, ref, watch } from 'vue'
import { deliveryCodes } from '@/api/checkout'
import { businessTypes } from '@/api/codes/cart'
import type { Session } from './use-session'

/** What the buyer has to agree to before the order can be placed. */
export function useAgreements({ info, kind, isAtStation }: Session) {
  /** A pre-sale's deposit that isn't given back. The buyer agrees anew to what each change has made of it. */
  const isDepositKept = computed(
    () => kind === businessTypes.deposit && !info.value?.mpList[0]?.presell?.depositRefundable,
  )
  const hasDepositTerms = ref(true)
  const hasAgreedToDeposit = ref(false)
  watch(info, () => (hasAgreedToDeposit.value = false), { flush: 'sync' })

  /** Services and a station's goods have none, though their delivery may go by the code of a pickup in the store. */
  const hasAddress = computed(() => !!info.value?.orderConfig.isShowReceiveAddress && !isAtStation)
  /** Whom the member has named to the store: an emptied phone is told no more, but the option may go on to name theirs. */
  const ownMobile = ref<string>()
  /** In the store itself, where it can be chosen in the address's place. */
  const pickup = computed(() => {
    const { consolidatedSettlement, deliveryList = [], deliveryMode } = info.value ?? {}
    const option = deliveryList.find(({ code }) => code === deliveryCodes.pickupInStore)
    if (!option || !hasAddress.value || consolidatedSettlement) return undefined
    return { ...option, pickupMobile: ownMobile.value ?? deliveryMode?.pickupMobile ?? option.pickupMobile }
  })
  /** For that the buyer agrees to its terms. */
  const isPickedUp = computed(() => {
    const { deliveryMode, deliveryList } = info.value ?? {}
    const isOnlyWay = deliveryList?.every(({ code }) => code === deliveryCodes.pickupInStore)
    return !!pickup.value && (isOnlyWay || deliveryMode?.code === deliveryCodes.pickupInStore)
  })
  const hasAgreedToPickup = ref(false)

  return {
    isDepositKept,
    hasDepositTerms,
    hasAgreedToDeposit,
    hasAddress,
    isPickedUp,
    pickup,
    ownMobile,
    hasAgreedToPickup,
  }
}
