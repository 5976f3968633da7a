import { channelTypes } from '@/api/codes/account'
import type { ReceiptChannel } from '@/api/receipt-channel'
import { sameId } from '@/utils/same-id'
import { maskAccount } from '../identity'
import { needsLogin, refuse, services } from '../service'
import { channelsOf, dropRows, nextId, receiptChannels, type Channel, type Member } from '../world'

const most: Record<number, number> = {
  [channelTypes.alipay]: 1,
  [channelTypes.wechat]: 1,
  [channelTypes.bankCard]: 3,
}

const shown = ({ id, type, accountNo, accountName, isDefault, bankName, branchName }: Channel): ReceiptChannel => ({
  id,
  type,
  accountNo: maskAccount(accountNo),
  accountName,
  isDefault,
  bankName,
  branchName,
})

export function ownChannel(member: Member, id: unknown) {
  const channel = channelsOf(member.id).find((one) => sameId(one.id, id))
  if (!channel) throw refuse('收款渠道不存在或已解绑')
  return channel
}

function add(member: Member, channel: Omit<Channel, 'id' | 'memberId' | 'isDefault'>) {
  const own = channelsOf(member.id)
  const isBound = (one: Channel) => one.type === channel.type && one.accountNo === channel.accountNo
  if (own.some(isBound)) throw refuse('该账户已添加')
  if (own.filter(({ type }) => type === channel.type).length >= most[channel.type]) throw refuse('该类型的账户已满')
  receiptChannels.push({ ...channel, id: nextId(receiptChannels), memberId: member.id, isDefault: !own.length })
}

const texts = ['bankName', 'branchName', 'provinceCode', 'provinceName', 'cityCode', 'cityName', 'areaCode', 'areaName']

export default services({
  'GET /fintra-web/frontapi/receiptchannel/type/get': needsLogin(() => Object.keys(most).map(Number)),
  'GET /fintra-web/frontapi/receiptchannel/get': needsLogin(({ member }) => channelsOf(member.id).map(shown)),
  'GET /fintra-web/frontapi/receiptchannel/default/get': needsLogin(({ member }) =>
    channelsOf(member.id)
      .filter(({ isDefault }) => isDefault)
      .map(shown)
      .at(0),
  ),
  'POST /fintra-web/frontapi/receiptchannel/add': needsLogin(({ member, body }) => {
    const type = Number(body.type)
    const accountNo = String(body.accountNo ?? '').trim()
    const accountName = String(body.accountName ?? '').trim()
    if (!accountName) throw refuse('请输入真实姓名')
    if (type === channelTypes.alipay && accountNo && accountNo.length <= 20)
      return add(member, { type, accountNo, accountName })
    if (type !== channelTypes.bankCard || !/^\d{15,19}$/.test(accountNo)) throw refuse('收款账户不正确')
    const identityCardNo = String(body.identityCardNo ?? '')
    if (!/^\d{17}[\dX]$/i.test(identityCardNo)) throw refuse('身份证号码不正确')
    const details = Object.fromEntries(texts.map((name) => [name, String(body[name] ?? '')]))
    if (texts.some((name) => !details[name])) throw refuse('请填写完整的开户信息')
    add(member, { type, accountNo, accountName, identityCardNo, ...details })
  }),
  'POST /fintra-web/frontapi/receiptchannel/sign/add': needsLogin(({ member, body }) => {
    if (!body.openId) throw refuse('微信授权失败，请重试')
    add(member, { type: channelTypes.wechat, accountNo: `wx_${String(body.openId).slice(-8)}` })
  }),
  'POST /fintra-web/frontapi/receiptchannel/delete': needsLogin(({ member, body }) => {
    const { id, isDefault } = ownChannel(member, body.id)
    dropRows(receiptChannels, (one) => one.id === id)
    const [next] = channelsOf(member.id)
    if (isDefault && next) next.isDefault = true
  }),
  'POST /fintra-web/frontapi/receiptchannel/default/add': needsLogin(({ member, body }) => {
    const chosen = ownChannel(member, body.id)
    for (const one of channelsOf(member.id)) one.isDefault = one === chosen
  }),
})
