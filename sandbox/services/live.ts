import { listOf, services } from '../service'
import { liveRooms, liveStatus } from '../world'

export default services({
  'GET /live-web/frontapi/common/product/living/list': ({ query }) =>
    listOf(query.mpIds).flatMap((mpId) => {
      const room = liveRooms.find((room) => liveStatus(room) === 2 && room.productIds.includes(Number(mpId)))
      return room ? { mpId: Number(mpId), liveId: room.id } : []
    }),
})
