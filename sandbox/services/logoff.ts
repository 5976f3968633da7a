import { codeScene } from '@/api/codes/member'
import { consumeIdentityProof } from '../identity'
import { needsLogin, refuse, defineServices } from '../service'
import {
  accountOf,
  closeAccount,
  day,
  isOrderActive,
  moneyAccounts,
  now,
  ordersOf,
  providerAccounts,
  type AccountKind,
  type Member,
} from '../world'

/** Reasons why an account can't be closed, by their `errorCode`. The app explains each of them. */
const closingObstacles: Record<number, string> = {
  1: '账户15天内有过交易记录',
  2: '存在未完成的订单或售后服务',
  3: '存在未解除的第三方绑定关系',
  4: '账户相关财产权益未结清',
}

function hasBalance({ id }: Member, account: AccountKind) {
  const { free, frozen, onWay } = accountOf(id, account)
  return free + frozen + onWay > 0
}

/**
 * Returns the first reason why an account can't be closed. Reasons that the member can settle come before the 15 days
 * of waiting.
 */
function closingObstacleCodeOf(member: Member) {
  const orders = ordersOf(member.id)
  if (orders.some(isOrderActive)) return 2
  // Apple accounts don't count, since the app has no page to unlink them.
  if (providerAccounts.some(({ memberId, provider }) => memberId === member.id && provider !== 'apple')) return 3
  if (moneyAccounts.some((account) => hasBalance(member, account))) return 4
  return orders.some(({ paidAt }) => paidAt && now() - paidAt < 15 * day) ? 1 : undefined
}

export default defineServices({
  'POST /membra-web/frontapi/logoff/apply/add': needsLogin(({ member }) => ({
    errorCode: closingObstacleCodeOf(member),
  })),
  'POST /membra-web/frontapi/logoff/account/update': needsLogin(({ member, body }) => {
    const errorCode = closingObstacleCodeOf(member)
    if (errorCode) throw refuse(closingObstacles[errorCode], '1', { errorCode })
    consumeIdentityProof(member, body.identification, ({ scene }) => scene === codeScene.closeAccount)
    closeAccount(member)
  }),
})
