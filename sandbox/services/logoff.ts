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

/** Why an account can't be closed, by the code that the app explains further. */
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

/** What the member can settle comes before what only takes time. */
function hurdleOf(member: Member) {
  const orders = ordersOf(member.id)
  if (orders.some(isActive)) return 2
  // The app has no page on which an Apple account could be unbound.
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
