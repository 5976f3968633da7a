import { refuse, type Call, type MemberCall } from '../service'
import { orderOf, type Order } from '../world'

/** Whether a code is somebody else's is nobody's business. */
export function ownOrder({ member }: MemberCall, code: unknown): Order {
  const order = orderOf(code)
  if (order?.memberId !== member.id) throw refuse('订单不存在')
  return order
}

/** Some services look for a keyword in the goods' names alone, and find no code. */
export const hasGoodsNamed = (goods: { productCname?: string }[], { frontKeyword = '' }: Call['query']) =>
  goods.some(({ productCname }) => productCname!.includes(frontKeyword.trim()))
