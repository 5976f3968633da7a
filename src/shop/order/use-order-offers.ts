import { computed, reactive, ref } from 'vue'
import type { OrderRecord } from '@/api/my-order'

/** What an order can be shared for: friends get something, or they help its buyer to a gift. */
const success = { shareType: 70, offer: 3900 }
const help = { shareType: 53, offer: 3200 }

/** For a page with `exampleMyOrderShare`. */
export function useOrderOffers(order: () => OrderRecord | undefined) {
  const codeOf = ({ offer }: typeof help) => order()?.hermesList?.find(({ type }) => type === offer)?.orderCode

  const offered = ref(success)
  const type = computed(() => offered.value.shareType)
  const orderCode = computed(() => codeOf(offered.value) ?? order()?.orderCode)
  const isOpen = ref(false)

  return reactive({
    canShare: computed(() => !!codeOf(success)),
    canAskForHelp: computed(() => !!codeOf(help)),
    type,
    orderCode,
    isOpen,
    askForHelp() {
      offered.value = help
      isOpen.value = true
    },
    close() {
      offered.value = success
    },
    /** The page's share panel, and what it shares. */
    isSharing: ref(false),
    shareOptions: computed(() => ({
      type: type.value,
      bizValue: JSON.stringify({ orderCode: orderCode.value }),
      showPoster: false,
    })),
  })
}
