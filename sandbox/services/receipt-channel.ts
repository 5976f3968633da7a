/*
 * Manages the accounts to which a member can have money paid out: listing, adding, deleting and
 * choosing the default. Alipay accounts and bank cards are added by one service and WeChat by
 * another, but both end in the same function, which enforces duplicates and limits. Every change
 * works on the shared `receiptChannels` rows, and a member with accounts keeps one of them as
 * default through adding, deleting and choosing.
 */
import { receiptChannelTypes } from '@/api/codes/account'
import type { ReceiptChannel } from '@/api/receipt-channel'
import { sameId } from '@/utils/same-id'
import { maskAccount } from '../identity'
import { needsLogin, refuse, defineServices } from '../service'
import { receiptChannelsOf, dropRows, nextId, receiptChannels, type SavedReceiptChannel, type Member } from '../world'

/**
 * The keys double as the list of types that the type service returns. `Object.keys` gives them as
 * text, so that service converts them back to numbers.
 */
const maxAccountsByType: Record<number, number> = {
  [receiptChannelTypes.alipay]: 1,
  [receiptChannelTypes.wechat]: 1,
  [receiptChannelTypes.bankCard]: 3,
}

/**
 * Masks the account number and leaves out the other saved details, such as the identity card
 * number.
 */
const receiptChannelRow = ({
  id,
  type,
  accountNo,
  accountName,
  isDefault,
  bankName,
  branchName,
}: SavedReceiptChannel): ReceiptChannel => ({
  id,
  type,
  accountNo: maskAccount(accountNo),
  accountName,
  isDefault,
  bankName,
  branchName,
})

/**
 * Searches only the member's own accounts, so another member's id is refused just like an unknown
 * one.
 */
export function ownReceiptChannel(member: Member, id: unknown) {
  const channel = receiptChannelsOf(member.id).find((one) => sameId(one.id, id))
  if (!channel) throw refuse('收款渠道不存在或已解绑')
  return channel
}

function addReceiptChannel(member: Member, channel: Omit<SavedReceiptChannel, 'id' | 'memberId' | 'isDefault'>) {
  const own = receiptChannelsOf(member.id)
  const isSameAccount = (one: SavedReceiptChannel) => one.type === channel.type && one.accountNo === channel.accountNo
  if (own.some(isSameAccount)) throw refuse('该账户已添加')
  // Counts per type: with three bank cards, 3 >= 3 refuses the fourth. A type without a limit
  // would never be refused here, so callers must pass one of the three types.
  if (own.filter(({ type }) => type === channel.type).length >= maxAccountsByType[channel.type])
    throw refuse('该类型的账户已满')
  // The first account of a member becomes the default, whatever its type.
  receiptChannels.push({ ...channel, id: nextId(receiptChannels), memberId: member.id, isDefault: !own.length })
}

const requiredTextFields = [
  'bankName',
  'branchName',
  'provinceCode',
  'provinceName',
  'cityCode',
  'cityName',
  'areaCode',
  'areaName',
]

export default defineServices({
  'GET /fintra-web/frontapi/receiptchannel/type/get': needsLogin(() => Object.keys(maxAccountsByType).map(Number)),
  'GET /fintra-web/frontapi/receiptchannel/get': needsLogin(({ member }) =>
    receiptChannelsOf(member.id).map(receiptChannelRow),
  ),
  'GET /fintra-web/frontapi/receiptchannel/default/get': needsLogin(({ member }) =>
    receiptChannelsOf(member.id)
      .filter(({ isDefault }) => isDefault)
      .map(receiptChannelRow)
      .at(0),
  ),
  'POST /fintra-web/frontapi/receiptchannel/add': needsLogin(({ member, body }) => {
    const type = Number(body.type)
    const accountNo = String(body.accountNo ?? '').trim()
    const accountName = String(body.accountName ?? '').trim()
    if (!accountName) throw refuse('请输入真实姓名')
    // An Alipay account needs 1 to 20 characters. A longer or empty one falls through to the next
    // check, which refuses everything but a bank card of 15 to 19 digits, including WeChat.
    if (type === receiptChannelTypes.alipay && accountNo && accountNo.length <= 20)
      return addReceiptChannel(member, { type, accountNo, accountName })
    if (type !== receiptChannelTypes.bankCard || !/^\d{15,19}$/.test(accountNo)) throw refuse('收款账户不正确')
    const identityCardNo = String(body.identityCardNo ?? '')
    if (!/^\d{17}[\dX]$/i.test(identityCardNo)) throw refuse('身份证号码不正确')
    // Missing fields become empty text, so the next line refuses them along with blank ones.
    const details = Object.fromEntries(requiredTextFields.map((name) => [name, String(body[name] ?? '')]))
    if (requiredTextFields.some((name) => !details[name])) throw refuse('请填写完整的开户信息')
    addReceiptChannel(member, { type, accountNo, accountName, identityCardNo, ...details })
  }),
  'POST /fintra-web/frontapi/receiptchannel/sign/add': needsLogin(({ member, body }) => {
    if (!body.openId) throw refuse('微信授权失败，请重试')
    // Only the last 8 characters are kept: an `openId` ending in 12345678 is saved as wx_12345678.
    // The duplicate check compares this short form.
    addReceiptChannel(member, { type: receiptChannelTypes.wechat, accountNo: `wx_${String(body.openId).slice(-8)}` })
  }),
  'POST /fintra-web/frontapi/receiptchannel/delete': needsLogin(({ member, body }) => {
    const { id, isDefault } = ownReceiptChannel(member, body.id)
    dropRows(receiptChannels, (one) => one.id === id)
    // Read after the removal, so `next` is the first remaining account. It inherits the default;
    // if none remains, there is nothing to mark.
    const [next] = receiptChannelsOf(member.id)
    if (isDefault && next) next.isDefault = true
  }),
  'POST /fintra-web/frontapi/receiptchannel/default/add': needsLogin(({ member, body }) => {
    const chosen = ownReceiptChannel(member, body.id)
    // Setting every row, not just the chosen one, clears the previous default in the same pass.
    for (const one of receiptChannelsOf(member.id)) one.isDefault = one === chosen
  }),
})
