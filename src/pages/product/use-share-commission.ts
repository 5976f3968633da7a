/*
 * Works out what a member would earn by sharing a product, and decides where an attempt to share
 * leads. `loadCommission` fills the estimate from which `commission` is derived. `shareAndEarn`
 * checks the login, then the maker's status, and ends in the mobile check, a dialog or the
 * material page. Cancelling the dialog also leads to the material page, so an incomplete
 * application doesn't block sharing.
 */
import { computed, ref, shallowRef } from 'vue'
import { makerStatuses } from '@/api/codes/earning'
import { getEstimateProductCommission, hasCommissionAccount, type ProductCommission } from '@/api/distribution'
import { getMakerInfoByUserId, type MakerInfo } from '@/api/maker'
import { useLoginGate } from '@/hooks'
import { useRouter } from '@/kit/pages'
import { commissionOf } from '@/shop/earning/commission'
import { loadOwnId } from '@/shop/people/own-id'
import type { Product } from '@/shop/product/use-product'
import { useLoginStore } from '@/store/modules/login'
import { showModal } from '@/store/modules/modal'

const approvalTexts: Record<number, string> = {
  [makerStatuses.underReview]: '您已提交认证申请，正在审核中，审核通过分享才能获得佣金奥~',
  [makerStatuses.refused]: '您已提交认证申请，审核不通过，可重新申请,审核通过分享才能获得佣金奥~',
}

/** Manages the commission that a member earns by sharing the product, as a distributor or as a maker. */
export function useShareCommission(product: Product) {
  const router = useRouter()
  const login = useLoginStore()
  const needLogin = useLoginGate()
  const { mpId, childMpId, skuId, sku, isPriced } = product

  const isDistributor = ref(false)
  const estimate = shallowRef<ProductCommission>()
  /** Commission for sharing the product. `undefined` if there is none, or if the product's price isn't known. */
  const commission = computed(() =>
    estimate.value && isPriced.value ? commissionOf(estimate.value, sku.value) : undefined,
  )

  async function loadCommission() {
    // Awaited before the estimate is requested, so if this check rejects, the earlier estimate
    // stays.
    if (login.isLoggedIn) isDistributor.value = !!(await hasCommissionAccount(await loadOwnId()))
    // The first id that isn't null or undefined is sent: without `childMpId`, a `skuId` of 7 wins
    // over an `mpId` of 3.
    const { data } = await getEstimateProductCommission({ mpId: childMpId ?? skuId.value ?? mpId.value })
    // Without `flag`, the earlier estimate is cleared, so `commission` becomes undefined instead
    // of keeping an outdated amount.
    estimate.value = data?.flag ? data : undefined
  }

  const maker = shallowRef<MakerInfo>()
  const isMobileCheckOpen = ref(false)

  async function shareAndEarn() {
    if (needLogin()) return
    // Requested on each call, since the status may have changed since the last one. A status that
    // no branch below handles leads straight to sharing.
    maker.value = (await getMakerInfoByUserId()).data
    const { makerStatus } = maker.value
    if (makerStatus === makerStatuses.mobileUnverified) isMobileCheckOpen.value = true
    else if (makerStatus === makerStatuses.papersMissing)
      showMakerDialog('申请完善创客信息，分享才可获得佣金奥~', '认证')
    else if (approvalTexts[makerStatus]) showMakerDialog(approvalTexts[makerStatus], '查看')
    else openShareMaterial()
  }

  const showMakerDialog = (content: string, confirmText: string) =>
    showModal({
      title: '认证',
      content,
      confirmText,
      showCancelButton: true,
      cancelText: '继续分享',
      confirm: () => router.push('MyMakerEdit'),
      cancel: openShareMaterial,
    })

  const openShareMaterial = () => {
    const { pageType, isPoints } = product
    void router.push({
      name: 'selectMaterial',
      params: { mpId: mpId.value, pageType: isPoints ? pageType : undefined },
    })
  }

  return { isDistributor, commission, loadCommission, maker, isMobileCheckOpen, shareAndEarn }
}
