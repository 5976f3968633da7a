/*
 * Lets a logged-in member move the service time of one line of their own order. The new time is
 * stored only after the order, the line and the requested time have passed the checks.
 */
import { sameId } from '@/utils/same-id'
import { needsLogin, refuse, defineServices } from '../../service'
import { canChangeServiceTime, ordersOf, timeText, serviceUsableUntil } from '../../world'

export default defineServices({
  'POST /oms-api/frontapi/myorder/servicedate/update': needsLogin(({ body, member }) => {
    const order = ordersOf(member.id).find(({ code }) => code === body.orderCode)
    const line = order?.lines.find(({ id }) => sameId(id, body.soItemId))
    const until = line && serviceUsableUntil(order!, line)
    if (!until || !canChangeServiceTime(order!)) throw refuse('该订单不能修改服务时间')
    const time = String(body.serviceDateTime)
    // Times in this fixed format sort as text in order of time, so comparing strings is enough.
    if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(time) || time < timeText() || time > timeText(until))
      throw refuse('该时间不能预约，请重新选择')
    line.serviceTime = time
  }),
})
