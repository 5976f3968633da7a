import { refuse, type MemberCall } from '../service'
import { orderOf, type Order } from '../world'

/** Whether a code is somebody else's is nobody's business. */
export function ownOrder({ member }: MemberCall, code: unknown): Order {
  const order = orderOf(code)
  if (order?.memberId !== member.id) throw refuse('订单不存在')
  return order
}
