import { agreementStatuses, makerKinds, payeeTypes } from '@/api/codes/earning'
import { getMakerInfoByUserId, signAcctProtocol, type MakerInfo } from '@/api/maker'
import { useAction, useHasLeft, useRecord } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRouter } from '@/kit/pages'
import { isSigningPage } from './signing-page'

const hasSigned = (maker: MakerInfo) => maker.tlAuditStatus === agreementStatuses.signed

/** Returns the type of payee that signs the agreement. For sole traders, it depends on their bank account. */
function signTypeOf({ category, accountType }: MakerInfo) {
  if (category === makerKinds.person) return payeeTypes.person
  return (category === makerKinds.soleTrader && accountType) || payeeTypes.company
}

/**
 * Returns `sign`, the first step before a maker withdraws earnings. If the maker has signed the payment provider's
 * agreement, `sign` calls `goOn`. If not, it opens the provider's page, since nothing can be withdrawn without a
 * signature.
 */
export function useSigning(goOn: () => unknown) {
  const router = useRouter()
  const hasLeft = useHasLeft()
  const maker = useRecord<MakerInfo>(getMakerInfoByUserId)

  const { run: sign, isBusy } = useAction(async () => {
    // Without a signature in the loaded record, the record is loaded again, since the maker may have signed in the
    // meantime.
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
