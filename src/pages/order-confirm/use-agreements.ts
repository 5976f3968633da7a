import { computed, ref, watch } from 'vue'
import { deliveryCodes } from '@/api/checkout'
import { businessTypes } from '@/api/codes/cart'
import type { CheckoutSession } from './use-checkout-session'

/**
 * Terms that the buyer has to accept before the order is placed: those for a deposit that isn't refundable, and those
 * for a pickup in the store.
 */
export function useAgreementsAndPickup({ info, kind, isAtStation }: CheckoutSession) {
  /** Whether the order has a deposit that isn't refundable. */
  const isDepositNonRefundable = computed(
    () => kind === businessTypes.deposit && !info.value?.mpList[0]?.presell?.depositRefundable,
  )
  const hasDepositTerms = ref(true)
  const hasAgreedToDeposit = ref(false)
  // The buyer has to agree to the deposit's terms again after each change of the checkout.
  watch(info, () => (hasAgreedToDeposit.value = false), { flush: 'sync' })

  /**
   * Whether the buyer chooses a delivery address or a pickup in the store. False for services and for goods at a pickup
   * station, although their delivery may have the code `pickupInStore`.
   */
  const needsAddress = computed(() => !!info.value?.orderConfig.isShowReceiveAddress && !isAtStation)
  /**
   * Phone number that the buyer has entered for the pickup, which may be empty. The server leaves out an empty number.
   * Without this copy, the page would then show the default number again.
   */
  const enteredMobile = ref<string>()
  /** Pickup in the store, if the order allows it. */
  const pickup = computed(() => {
    const { consolidatedSettlement, deliveryList = [], deliveryMode } = info.value ?? {}
    const option = deliveryList.find(({ code }) => code === deliveryCodes.pickupInStore)
    if (!option || !needsAddress.value || consolidatedSettlement) return undefined
    return { ...option, pickupMobile: enteredMobile.value ?? deliveryMode?.pickupMobile ?? option.pickupMobile }
  })
  /** Whether the buyer picks up the goods in the store, and so has to accept the terms of the pickup. */
  const isPickedUp = computed(() => {
    const { deliveryMode, deliveryList } = info.value ?? {}
    const isOnlyOption = deliveryList?.every(({ code }) => code === deliveryCodes.pickupInStore)
    return !!pickup.value && (isOnlyOption || deliveryMode?.code === deliveryCodes.pickupInStore)
  })
  const hasAgreedToPickup = ref(false)

  return {
    isDepositNonRefundable,
    hasDepositTerms,
    hasAgreedToDeposit,
    needsAddress,
    isPickedUp,
    pickup,
    enteredMobile,
    hasAgreedToPickup,
  }
}
