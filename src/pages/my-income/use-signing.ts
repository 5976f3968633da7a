import { getMakerInfoByUserId, signAcctProtocol, type MakerInfo } from '@/api/maker'
import { useAction, useRecord } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useRouter } from '@/kit/pages'
import { isSigningPage } from './signing-page'

const signed = 9
const hasSigned = (maker: MakerInfo) => maker.tlAuditStatus === signed

/** Only a person signs for a private card; of businesses it depends on the account. */
const signTypeOf = ({ category, accountType }: MakerInfo) => ({ 1: 3, 2: accountType })[category ?? 0] ?? 1

/** Before the first withdrawal a maker signs for it on the payment provider's page. */
export function useSigning(goOn: () => unknown) {
  const router = useRouter()
  const maker = useRecord<MakerInfo>(getMakerInfoByUserId)

  const { run: sign, isBusy } = useAction(async () => {
    // What is known may be older than a signature.
    const data = maker.data && hasSigned(maker.data) ? maker.data : (await getMakerInfoByUserId()).data
    if (hasSigned(data)) return goOn()
    const { data: address } = await signAcctProtocol({
      id: data.id,
      type: 'C',
      signType: signTypeOf(data),
      jumpType: 1,
    })
    if (!address) return
    if (!isSigningPage(address)) return showToast({ title: '签约页面有误，请稍后再试' })
    await router.push({ name: 'webViewIndex', params: { url: encodeURIComponent(address) } })
  })
  return { sign, isBusy }
}
