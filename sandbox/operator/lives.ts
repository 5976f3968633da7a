/*
 * Lists the live rooms with viewers, likes, sales and complaints, and lets a developer act as
 * their host. The buttons write `begunAt`, `endedAt`, `pausedAt` or the product list on the shared
 * room. The status helpers are asked again at each call of `rows`, and their answers decide which
 * buttons a room gets.
 */
import { liveStatuses } from '@/api/codes/live'
import { watcherCountOf } from '../live/live-chat'
import {
  productAndSkuById,
  isOnAir,
  isLivePaused,
  liveRoomComplaints,
  liveRooms,
  liveStatusOf,
  memberName,
  now,
  orders,
  orderStatus,
  products,
  totalPieces,
  type LiveRoom,
} from '../world'
import type { Section } from './section'

const statusTexts: Record<number, string> = {
  [liveStatuses.announced]: '预告',
  [liveStatuses.running]: '直播中',
  [liveStatuses.ended]: '已结束',
}

/**
 * Puts the first product of the room's store that isn't in the room yet at the front of the list;
 * when none is left, the room stays as it is.
 */
function addProductToLiveRoom(room: LiveRoom) {
  const others = products.filter(({ id, storeId }) => storeId === room.storeId && !room.productIds.includes(id))
  if (others[0]) room.productIds.unshift(others[0].id)
}

/**
 * Counts order lines and not whole orders, so an order that also has lines from elsewhere adds
 * just those of this room.
 */
const pieceCountSoldIn = ({ id }: LiveRoom) =>
  totalPieces(
    orders
      .filter(({ status }) => status !== orderStatus.cancelled)
      .flatMap(({ lines }) => lines.filter(({ liveId }) => liveId === id)),
  )

const complaintsTextOf = ({ id }: LiveRoom) =>
  liveRoomComplaints
    .filter(({ liveId }) => liveId === id)
    .map(({ reason, remark }) => [reason, remark].filter(Boolean).join('：'))
    .join('；')

/** Live rooms, with the buttons of their hosts. */
export const liveRoomsSection: Section = {
  title: '直播间',
  // The first product is read without a check, so a room must keep at least one; 下架第一件 therefore
  // needs more than one. Starting clears `endedAt` and `pausedAt`, so that no earlier end or pause
  // carries over.
  rows: () =>
    liveRooms.map((room) => {
      const isRunning = isOnAir(room)
      return {
        id: room.id,
        cells: {
          直播: room.title,
          主播: memberName(room.userId),
          状态: isLivePaused(room) ? '暂停中' : statusTexts[liveStatusOf(room)],
          真实观众: watcherCountOf(room),
          点赞: room.likes,
          卖出: `${pieceCountSoldIn(room)}件`,
          举报: complaintsTextOf(room),
          商品: `${room.productIds.length}件，${productAndSkuById(room.productIds[0])!.product.name}`,
        },
        actions: {
          开播: isRunning
            ? undefined
            : () => Object.assign(room, { begunAt: now(), endedAt: undefined, pausedAt: undefined }),
          暂停: isRunning && !isLivePaused(room) ? () => (room.pausedAt = now()) : undefined,
          继续: isLivePaused(room) ? () => (room.pausedAt = undefined) : undefined,
          结束: isRunning ? () => (room.endedAt = now()) : undefined,
          上架新商品: isRunning ? () => addProductToLiveRoom(room) : undefined,
          下架第一件: isRunning && room.productIds.length > 1 ? () => room.productIds.shift() : undefined,
        },
      }
    }),
}
