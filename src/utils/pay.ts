import { launchMiniProgram, openApp } from '@/kit/apps'
import { showToast } from '@/kit/feedback'
import { systemInfo } from '@/kit/system'
import { alipayAppId, paymentProviderMiniProgramId } from './settings'

/** The payment provider's record of the order, in the order in which its cashier reads the fields. */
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

/** What the order is called may hold signs that would end the field. Everything else is signed and goes as it stands. */
const encodeReserved = (text: string) => text.replace(/[%&=?#+]/g, encodeURIComponent)

async function openWeChat(info: PayInfo) {
  const values: PayInfo = { ...info, body: encodeReserved(info.body ?? '') }
  const pairs = payInfoFields.map((field) => `${field}=${values[field] ?? ''}`)
  const isOpen = await launchMiniProgram({ id: paymentProviderMiniProgramId, path: `/${page}?${pairs.join('&')}` })
  if (!isOpen) showToast({ title: '请安装微信' })
}

async function openAlipay(info: PayInfo) {
  const query = encodeURIComponent(`payinfo=${encodeURIComponent(JSON.stringify(info))}`)
  const target = (wayBack: string) => `page=${page}&thirdPartSchema=${encodeURIComponent(wayBack)}&query=${query}`
  const isOpen = await openApp(
    systemInfo.platform === 'ios'
      ? `alipay://platformapi/startapp?appId=${alipayAppId}&url=${target('varnel://')}`
      : `alipays://platformapi/startapp?appId=${alipayAppId}&${target('allinpaysdk://')}`,
  )
  if (!isOpen) showToast({ title: '未安装支付宝' })
}

const ways = new Map([
  ['wxpay', openWeChat],
  ['alipay', openAlipay],
])
/** The services may offer channels of other apps as well. */
export const canPayBy = (channel: string) => ways.has(channel)

/**
 * Leaves the app for the payment provider's cashier. The outcome comes with the next show of our own cashier, so this
 * never resolves; it rejects when the back end's answer can't be read.
 */
export async function pay(channel: string, result: { paymentMessage: { data: string } }): Promise<never> {
  await ways.get(channel)?.(JSON.parse(result.paymentMessage.data).miniprogramPayInfo_VSP)
  return new Promise(() => {})
}
