import { postSopackageReceive, type SoItemInfo, type SopackageInfo } from '@/api/sopackage'
import { confirm } from '@/hooks'
import { useRouter } from '@/kit/pages'

/** Returns the actions for a parcel at a pickup station: confirming that it has arrived, and showing its route. */
export function useParcelActions(onReceived: () => unknown) {
  const router = useRouter()
  async function confirmReceipt({ packageCode }: SopackageInfo) {
    if (!(await confirm({ content: '是否确认收货？', confirmText: '确定' }))) return
    await postSopackageReceive({ soPackageDTOList: [{ packageCode }] })
    await onReceived()
  }

  /**
   * Opens the page with the parcel's route. The receiver's name and number are passed in memory, so that they don't
   * appear in the page's url.
   */
  function openParcelRoute(parcel: SopackageInfo, [goods]: SoItemInfo[] = []) {
    const { packageCode, fullGoodReceiverAddress = '', goodReceiverName = '', goodReceiverMobile = '' } = parcel
    const receiver = { fullGoodReceiverAddress, goodReceiverName, goodReceiverMobile }
    const params = { packageCode, productPicPath: goods?.productPicPath ?? '' }
    return router.push({ name: 'MyOrderExpress', params, given: { receiver } })
  }
  return { confirmReceipt, openParcelRoute }
}
