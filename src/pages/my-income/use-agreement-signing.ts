import { agreementStatuses, makerKinds, payeeTypes } from '@/api/codes/earning'
import { getMakerInfoByUserId, signAcctProtocol, type MakerInfo } from '@/api/maker'
import { useHasLeft, useRecord } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRouter } from '@/kit/pages'
import { isAllowedSigningUrl } from './signing-url'

const hasSignedAgreement = (maker: MakerInfo) => maker.tlAuditStatus === agreementStatuses.signed

/**
 * Returns the type of payee as which a maker signs the payment provider's agreement. For a sole trader, it depends on
 * the bank account.
 */
function payeeTypeOf({ category, accountType }: MakerInfo) {
  if (category === makerKinds.person) return payeeTypes.person
  return (category === makerKinds.soleTrader && accountType) || payeeTypes.company
}

/**
 * Returns `signThenContinue`. It calls `onSigned` if the maker has signed the payment provider's agreement. If not, it
 * opens the provider's page, since nothing can be withdrawn without a signature.
 */
export function useAgreementSigning(onSigned: () => unknown) {
  const router = useRouter()
  const hasLeft = useHasLeft()
  const maker = useRecord<MakerInfo>(getMakerInfoByUserId)

  return async function signThenContinue() {
    // If the loaded record has no signature, the record is loaded again, since the maker may have signed the agreement
    // since then.
    const data = maker.data && hasSignedAgreement(maker.data) ? maker.data : (await getMakerInfoByUserId()).data
    if (hasLeft()) return
    if (hasSignedAgreement(data)) return onSigned()
    const { data: url } = await signAcctProtocol({ id: data.id, signType: payeeTypeOf(data) })
    if (!url) return
    if (!isAllowedSigningUrl(url)) return showToast({ title: '签约页面有误，请稍后再试' })
    await router.push({ name: 'webViewIndex', params: { url: encodeURIComponent(url) } })
  }
}
