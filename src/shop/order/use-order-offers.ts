import { computed, reactive, ref } from 'vue'
import { orderSharingOffers } from '@/api/codes/order'
import { ShareBizType } from '@/api/codes/share'
import type { OrderRecord } from '@/api/my-order'

/** Offer for sharing an order: the friends receive a gift. */
const success = { shareType: ShareBizType.orderGift as number, offer: orderSharingOffers.gift as number }
/** Offer for sharing an order: if enough friends help, the buyer receives a gift. */
const help = { shareType: ShareBizType.orderHelp as number, offer: orderSharingOffers.help as number }

export function useOrderOffers(order: () => OrderRecord | undefined) {
  const codeOf = ({ offer }: typeof help) => order()?.hermesList?.find(({ type }) => type === offer)?.orderCode

  const offered = ref(success)
  const canShare = computed(() => !!codeOf(success))
  const type = computed(() => offered.value.shareType)
  const orderCode = computed(() => codeOf(offered.value) ?? order()?.orderCode)
  const isOpen = ref(false)
  const isSharing = ref(false)

  return reactive({
    canShare,
    canAskForHelp: computed(() => !!codeOf(help)),
    askForHelp() {
      offered.value = help
      isOpen.value = true
    },
    isOpen,
    /** Props and event handlers for `exampleMyOrderShare`. */
    popup: computed(() => ({
      type: type.value,
      orderCode: orderCode.value,
      showImg: canShare.value,
      onShare: () => (isSharing.value = true),
      onClose: () => (offered.value = success),
    })),
    /** Whether the page's share sheet is open. */
    isSharing,
    /** Options for the page's share sheet. */
    shareOptions: computed(() => ({
      type: type.value,
      bizValue: JSON.stringify({ orderCode: orderCode.value }),
      showPoster: false,
    })),
  })
}
