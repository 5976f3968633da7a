import type { LiveGoods, LiveInfo } from '@/api/live-room'
import type { ProductLiveInfo } from '@/api/product'
import { memberCountOf } from '../live/relay'
import { chatSignature } from '../live/signature'
import { pictureRoot, posterPicture } from '../pictures/addresses'
import { listOf, needsLogin, refuse, services } from '../service'
import {
  dropRows,
  goodsOf,
  isPaused,
  liveReminders,
  liveRooms,
  liveStatus,
  personOf,
  priceOf,
  storeOf,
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

function roomOf(liveId: unknown) {
  const room = liveRooms.find(({ id }) => id === Number(liveId))
  if (!room) throw refuse('直播间不存在')
  return room
}

const filmAddress = ({ id }: LiveRoom, name: string) => `${pictureRoot}live/${id}/${name}.m3u8`

function infoOf(room: LiveRoom): LiveInfo {
  const { id, title, cover: coverImg, userId, storeId, productIds, likes } = room
  const { name: nickname, picture: headerImg } = personOf(userId)
  const status = liveStatus(room)
  const [emoji] = productIds.map((id) => goodsOf(id)!.product.emoji)
  return {
    id,
    title,
    coverImg,
    headerImg,
    type: 1,
    storeName: storeOf(storeId)?.name ?? '',
    nickname,
    userId,
    status,
    pauseTime: isPaused(room) ? room.pausedAt! : 0,
    playAddress: filmAddress(room, 'live'),
    replayAddresses: status === 3 ? [{ replayAddress: filmAddress(room, 'replay') }] : [],
    pasterImg: posterPicture({
      title: '直播价',
      text: '下单立减',
      emojis: [emoji],
      look: 'red',
      width: 220,
      height: 480,
    }),
    expectStartTime: timeText(room.startTime),
    giveLikeNum: likes,
    watchNum: memberCountOf(room),
    productCount: productIds.length,
  }
}

export default services({
  'GET /live-web/frontapi/livestream/live/info/get': ({ query }) => infoOf(roomOf(query.liveId)),
  'GET /live-web/frontapi/livestream/livedata/info/get': ({ query }) => {
    const { giveLikeNum, watchNum } = infoOf(roomOf(query.liveId))
    return { giveLikeNum, watchNum }
  },
  'GET /live-web/frontapi/livestream/liveproduct/info/list': ({ query }): LiveGoods[] =>
    roomOf(query.liveId).productIds.map((mpId) => {
      const { name, pictures } = goodsOf(mpId)!.product
      return { mpId, mpName: name, pictureUrl: pictures[0] }
    }),
  'GET /live-web/frontapi/livestream/liveproduct/count/get': ({ query }) => ({
    count: roomOf(query.liveId).productIds.length,
  }),
  'GET /live-web/frontapi/living/im/sig/get': needsLogin(({ member }) => ({
    userId: member.id,
    userSig: chatSignature(member.id),
  })),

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
