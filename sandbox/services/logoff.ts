import { codeScene } from '@/api/codes/member'
import { checkTicket } from '../identity'
import { needsLogin, refuse, services } from '../service'
import {
  accountOf,
  closeAccount,
  day,
  isActive,
  moneyAccounts,
  now,
  ordersOf,
  outsideAccounts,
  type AccountKind,
  type Member,
} from '../world'

/** Reasons why an account can't be closed, by their `errorCode`. The app explains each of them. */
const hurdles: Record<number, string> = {
  1: '账户15天内有过交易记录',
  2: '存在未完成的订单或售后服务',
  3: '存在未解除的第三方绑定关系',
  4: '账户相关财产权益未结清',
}

function isOpen({ id }: Member, account: AccountKind) {
  const { free, frozen, onWay } = accountOf(id, account)
  return free + frozen + onWay > 0
}

/**
 * Returns the first reason why an account can't be closed. Reasons that the member can settle come before the 15 days
 * of waiting.
 */
function hurdleOf(member: Member) {
  const orders = ordersOf(member.id)
  if (orders.some(isActive)) return 2
  // Apple accounts don't count, since the app has no page to unlink them.
  if (outsideAccounts.some(({ memberId, provider }) => memberId === member.id && provider !== 'apple')) return 3
  if (moneyAccounts.some((account) => isOpen(member, account))) return 4
  return orders.some(({ paidAt }) => paidAt && now() - paidAt < 15 * day) ? 1 : undefined
}

export default services({
  'POST /membra-web/frontapi/logoff/apply/add': needsLogin(({ member }) => ({ errorCode: hurdleOf(member) })),
  'POST /membra-web/frontapi/logoff/account/update': needsLogin(({ member, body }) => {
    const errorCode = hurdleOf(member)
    if (errorCode) throw refuse(hurdles[errorCode], '1', { errorCode })
    checkTicket(member, body.identification, ({ scene }) => scene === codeScene.closeAccount)
    closeAccount(member)
  }),
})
