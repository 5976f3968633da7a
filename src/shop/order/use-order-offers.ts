import { computed, reactive, ref } from 'vue'
import { orderSharingOffers } from '@/api/codes/order'
import { ShareBizType } from '@/api/codes/share'
import type { OrderRecord } from '@/api/my-order'

/** Offer for sharing an order: the friends receive a gift. */
const giftOffer = { shareType: ShareBizType.orderGift as number, offer: orderSharingOffers.gift as number }
/** Offer for sharing an order: if enough friends help, the buyer receives a gift. */
const helpOffer = { shareType: ShareBizType.orderHelp as number, offer: orderSharingOffers.help as number }

export function useOrderOffers(getOrder: () => OrderRecord | undefined) {
  const orderCodeOf = ({ offer }: typeof helpOffer) =>
    getOrder()?.hermesList?.find(({ type }) => type === offer)?.orderCode

  const currentOffer = ref(giftOffer)
  const canShare = computed(() => !!orderCodeOf(giftOffer))
  const shareType = computed(() => currentOffer.value.shareType)
  const orderCode = computed(() => orderCodeOf(currentOffer.value) ?? getOrder()?.orderCode)
  const isPopupOpen = ref(false)
  const isSharing = ref(false)

  return reactive({
    canShare,
    canAskForHelp: computed(() => !!orderCodeOf(helpOffer)),
    askForHelp() {
      currentOffer.value = helpOffer
      isPopupOpen.value = true
    },
    isPopupOpen,
    /** Props and event handlers for `exampleMyOrderShare`. */
    popupProps: computed(() => ({
      type: shareType.value,
      orderCode: orderCode.value,
      showImg: canShare.value,
      onShare: () => (isSharing.value = true),
      onClose: () => (currentOffer.value = giftOffer),
    })),
    /** Whether the page's share sheet is open. */
    isSharing,
    /** Options for the page's share sheet. */
    shareOptions: computed(() => ({
      type: shareType.value,
      bizValue: JSON.stringify({ orderCode: orderCode.value }),
      showPoster: false,
    })),
  })
}
