import { postSopackageReceive, type SoItemInfo, type SopackageInfo } from '@/api/sopackage'
import { confirm, useAction } from '@/hooks'
import { useRouter } from '@/kit/pages'

/** What a station can do with a parcel, in the list and on its own page. */
export function useParcelActions(onReceived: () => unknown) {
  const router = useRouter()
  const { run: receive, isBusy } = useAction(async ({ packageCode }: SopackageInfo) => {
    if (!(await confirm({ content: '是否确认收货？', confirmText: '确定' }))) return
    await postSopackageReceive({ soPackageDTOList: [{ packageCode }] })
    await onReceived()
  })

  /** Its receiver stands in no address. */
  function track(parcel: SopackageInfo, [goods]: SoItemInfo[] = []) {
    const { packageCode, fullGoodReceiverAddress = '', goodReceiverName = '', goodReceiverMobile = '' } = parcel
    const receiver = { fullGoodReceiverAddress, goodReceiverName, goodReceiverMobile }
    const params = { packageCode, productPicPath: goods?.productPicPath ?? '' }
    return router.push({ name: 'MyOrderExpress', params, given: { receiver } })
  }
  return { receive, isBusy, track }
}
