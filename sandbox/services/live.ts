import type { ProductLiveInfo } from '@/api/product'
import { listOf, needsLogin, refuse, services } from '../service'
import {
  dropRows,
  goodsOf,
  liveReminders,
  liveRooms,
  liveStatus,
  priceOf,
  timeText,
  type LiveRoom,
  type Member,
} from '../world'

const shownNow = ({ productIds }: LiveRoom) =>
  productIds.slice(0, 2).map((id) => {
    const { product } = goodsOf(id)!
    const { sale, pays } = priceOf(product, product.skus[0])
    return { pictureUrl: product.pictures[0], price: pays, salePriceWithTaxSnapshot: sale }
  })

const wantsReminder = (liveId: number, member?: Member) =>
  liveReminders.some((reminder) => reminder.liveId === liveId && reminder.memberId === member?.id)

export default services({
  'GET /live-web/frontapi/common/product/living/list': ({ query }) =>
    listOf(query.mpIds).flatMap((mpId) => {
      const room = liveRooms.find((room) => liveStatus(room) === 2 && room.productIds.includes(Number(mpId)))
      return room ? { mpId: Number(mpId), liveId: room.id } : []
    }),

  'GET /live-web/frontapi/productdetail/store/live/get': ({ query, member }): ProductLiveInfo | undefined => {
    const rooms = liveRooms.filter(({ storeId }) => storeId === Number(query.storeId))
    const running = rooms.find((room) => liveStatus(room) === 2)
    const next = rooms.filter((room) => liveStatus(room) === 1).toSorted((a, b) => a.startTime - b.startTime)[0]
    if (!running && !next) return undefined
    return {
      progress: running && { liveId: running.id },
      progressProducts: running && shownNow(running),
      trailer: next && {
        liveId: next.id,
        expectStartTime: timeText(next.startTime),
        isSubscribed: wantsReminder(next.id, member) ? 1 : 0,
      },
    }
  },
  'POST /live-web/frontapi/common/subscribe/add': needsLogin(({ body, member }) => {
    const room = liveRooms.find(({ id }) => id === Number(body.liveId))
    if (!room || liveStatus(room) !== 1) throw refuse('直播已开始，快去看看吧')
    if (!wantsReminder(room.id, member)) liveReminders.push({ liveId: room.id, memberId: member.id })
  }),
  'POST /live-web/frontapi/common/subscribe/delete': needsLogin(({ body, member }) =>
    dropRows(liveReminders, (row) => row.memberId === member.id && row.liveId === Number(body.liveId)),
  ),
})
