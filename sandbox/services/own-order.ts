import { refuse, type Call, type MemberCall } from '../service'
import { orderByCode, type Order } from '../world'

/**
 * Returns an order of the member. Another member's order is refused like a missing one, so that nobody learns which
 * codes exist.
 */
export function ownOrder({ member }: MemberCall, code: unknown): Order {
  const order = orderByCode(code)
  if (order?.memberId !== member.id) throw refuse('订单不存在')
  return order
}

/**
 * Whether the keyword is in the name of one of these goods. Some services search only in names, and not in order codes.
 */
export const hasGoodsNamed = (goods: { productCname?: string }[], { frontKeyword = '' }: Call['query']) =>
  goods.some(({ productCname }) => productCname!.includes(frontKeyword.trim()))
