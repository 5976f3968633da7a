import { payChannels } from '@/api/payment'
import { launchMiniProgram, openOtherApp } from '@/kit/apps'
import { showToast } from '@/kit/feedback'
import { systemInfo } from '@/kit/system'
import { alipayAppId, paymentProviderMiniProgramId } from '@/utils/settings'

/** Fields of the payment provider's record, in the order in which the provider's payment page reads them. */
const payInfoFields = [
  'cusid',
  'appid',
  'orgid',
  'version',
  'trxamt',
  'reqsn',
  'body',
  'randomstr',
  'paytype',
  'signtype',
  'sign',
  'validtime',
  'innerappid',
  'notify_url',
] as const
type PayInfo = Partial<Record<(typeof payInfoFields)[number], string | null>>

const page = 'pages/orderDetail/orderDetail'

/**
 * Encodes signs such as "&", which would end the field too early. Only the order's description needs this. All other
 * fields are signed, and must stay as they are.
 */
const encodeReserved = (text: string) => text.replace(/[%&=?#+]/g, encodeURIComponent)

async function openWeChat(info: PayInfo) {
  const values: PayInfo = { ...info, body: encodeReserved(info.body ?? '') }
  const pairs = payInfoFields.map((field) => `${field}=${values[field] ?? ''}`)
  const isOpen = await launchMiniProgram({ id: paymentProviderMiniProgramId, path: `/${page}?${pairs.join('&')}` })
  if (!isOpen) showToast({ title: '请安装微信' })
}

async function openAlipay(info: PayInfo) {
  const query = encodeURIComponent(`payinfo=${encodeURIComponent(JSON.stringify(info))}`)
  const miniProgramParams = (returnUrl: string) =>
    `page=${page}&thirdPartSchema=${encodeURIComponent(returnUrl)}&query=${query}`
  const isOpen = await openOtherApp(
    systemInfo.platform === 'ios'
      ? `alipay://platformapi/startapp?appId=${alipayAppId}&url=${miniProgramParams('varnel://')}`
      : `alipays://platformapi/startapp?appId=${alipayAppId}&${miniProgramParams('allinpaysdk://')}`,
  )
  if (!isOpen) showToast({ title: '未安装支付宝' })
}

type Channel = (typeof payChannels)[keyof typeof payChannels]
const cashiers: Record<Channel, (info: PayInfo) => Promise<void>> = {
  [payChannels.wechat]: openWeChat,
  [payChannels.alipay]: openAlipay,
}
/** Whether the app can open this payment channel. The services may also offer channels of other apps. */
export const canPayBy = (channel: string): channel is Channel => channel in cashiers

/**
 * Opens the payment provider's payment page, which is in another app. Never resolves, since this app's own payment page
 * checks the result when the shopper comes back.
 */
export async function pay(channel: Channel, result: { paymentMessage: { data: string } }): Promise<never> {
  await cashiers[channel](JSON.parse(result.paymentMessage.data).miniprogramPayInfo_VSP)
  return new Promise(() => {})
}
