import { ref } from 'vue'
import { makerStatuses } from '@/api/codes/earning'
import type { MakerInfo } from '@/api/maker'
import { showModal } from '@/hooks'
import { useRouter } from '@/kit/pages'

/** Messages for makers who can't earn money yet, by `makerStatus`. */
const registrationMessages: Record<number, { content: string; confirmText: string }> = {
  [makerStatuses.papersMissing]: { content: '申请完善创客信息，才能操作奥~', confirmText: '认证' },
  [makerStatuses.underReview]: { content: '您已提交认证申请，正在审核中，审核通过才能操作奥~', confirmText: '查看' },
  [makerStatuses.refused]: { content: '您已提交认证申请，审核不通过，可重新申请', confirmText: '查看' },
}

/** Holds back makers whose registration isn't complete or approved yet, and leads them to the missing step. */
export function useMakerGate() {
  const router = useRouter()
  /** Whether to open `ProductMakerCheck`, in which the maker verifies the mobile number. */
  const needsMobileCheck = ref(false)

  /** Returns true if the maker's registration isn't complete or approved yet. A dialog then says what is missing. */
  function refuseUnapprovedMaker({ makerStatus: status }: Partial<MakerInfo> = {}): boolean {
    const makerStatus = status ?? makerStatuses.none
    const message = registrationMessages[makerStatus]
    if (makerStatus === makerStatuses.mobileUnverified) needsMobileCheck.value = true
    else if (message)
      showModal({
        title: '认证',
        ...message,
        showCancelButton: true,
        confirm: () =>
          router.push({
            name: 'MyMakerEdit',
            params: makerStatus === makerStatuses.papersMissing ? {} : { makerStatus },
          }),
      })
    return makerStatus === makerStatuses.mobileUnverified || !!message
  }
  return { needsMobileCheck, refuseUnapprovedMaker }
}
