import { agreementStatuses, makerKinds, payeeTypes } from '@/api/codes/earning'
import { getMakerInfoByUserId, signAcctProtocol, type MakerInfo } from '@/api/maker'
import { useAction, useHasLeft, useRecord } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRouter } from '@/kit/pages'
import { isSigningPage } from './signing-page'

const hasSigned = (maker: MakerInfo) => maker.tlAuditStatus === agreementStatuses.signed

/** Only a person signs for a private card; of businesses it depends on the account. */
function signTypeOf({ category, accountType }: MakerInfo) {
  if (category === makerKinds.person) return payeeTypes.person
  return (category === makerKinds.soleTrader && accountType) || payeeTypes.company
}

/** Before the first withdrawal a maker signs for it on the payment provider's page. */
export function useSigning(goOn: () => unknown) {
  const router = useRouter()
  const hasLeft = useHasLeft()
  const maker = useRecord<MakerInfo>(getMakerInfoByUserId)

  const { run: sign, isBusy } = useAction(async () => {
    // What is known may be older than a signature.
    const data = maker.data && hasSigned(maker.data) ? maker.data : (await getMakerInfoByUserId()).data
    if (hasLeft()) return
    if (hasSigned(data)) return goOn()
    const { data: address } = await signAcctProtocol({ id: data.id, signType: signTypeOf(data) })
    if (!address) return
    if (!isSigningPage(address)) return showToast({ title: '签约页面有误，请稍后再试' })
    await router.push({ name: 'webViewIndex', params: { url: encodeURIComponent(address) } })
  })
  return { sign, isBusy }
}
