import type { LivePreview, LiveRoom as LiveRow } from '@/api/live'
import { liveStatuses } from '@/api/codes/live'
import type { LiveFigures, LiveGoods, LiveInfo, LiveReplay, LiveShow } from '@/api/live-room'
import type { ProductLiveInfo } from '@/api/product'
import { audienceOf, memberCountOf } from '../live/relay'
import { chatSignature } from '../live/signature'
import { pictureRoot, posterPicture } from '../pictures/addresses'
import { listOf, needsLogin, defineAlternatives, paged, refuse, services } from '../service'
import {
  dropRows,
  goodsOf,
  isFollowing,
  isOnAir,
  isPaused,
  isShownIn,
  liveReminders,
  liveReports,
  liveRooms,
  liveStatus,
  personOf,
  priceOf,
  settingLists,
  storeOf,
  timeText,
  type LiveRoom,
  type Member,
} from '../world'

const shownNow = ({ productIds }: LiveRoom, areaCode: unknown) =>
  productIds.slice(0, 2).map((id) => {
    const { product } = goodsOf(id)!
    const { sale, promotion } = priceOf(product, product.skus[0], areaCode)
    return { pictureUrl: product.pictures[0], price: promotion?.price ?? sale, salePriceWithTaxSnapshot: sale }
  })

const wantsReminder = (liveId: number, member?: Member) =>
  liveReminders.some((reminder) => reminder.liveId === liveId && reminder.memberId === member?.id)

function roomOf(liveId: unknown) {
  const room = liveRooms.find(({ id }) => id === Number(liveId))
  if (!room) throw refuse('直播间不存在')
  return room
}

/**
 * Returns the live rooms with this status. `query.name` is searched in their titles and in the names of their hosts and
 * stores.
 */
const found = (stage: number, query: Record<string, any>) =>
  liveRooms
    .filter(isShownIn(query))
    .filter(
      (room) =>
        liveStatus(room) === stage &&
        [room.title, personOf(room.userId).name, storeOf(room.storeId)?.name]
          .join('\n')
          .includes(String(query.name ?? '').trim()),
    )

/** Returns the running live rooms, those with the most viewers first, and then the ended ones, the newest first. */
const square = (query: Record<string, any>) => [
  ...found(liveStatuses.running, query).toSorted((a, b) => memberCountOf(b) - memberCountOf(a)),
  ...found(liveStatuses.ended, query).toSorted((a, b) => b.startTime - a.startTime),
]

const rowOf = (room: LiveRoom): LiveRow => ({
  id: room.id,
  status: liveStatus(room),
  coverImg: room.cover,
  headerImg: personOf(room.userId).picture,
  title: room.title,
  watchNum: audienceOf(room),
})

const previewOf = (room: LiveRoom, member?: Member): LivePreview => ({
  id: room.id,
  coverImg: room.cover,
  expectStartTime: timeText(room.startTime),
  title: room.title,
  headerImg: personOf(room.userId).picture,
  storeName: storeOf(room.storeId)?.name ?? '',
  subscribe: wantsReminder(room.id, member) ? 1 : 0,
  subscribeNum: room.reminders + liveReminders.filter(({ liveId }) => liveId === room.id).length,
})

const filmAddress = ({ id }: LiveRoom, name: string) => `${pictureRoot}live/${id}/${name}.m3u8`

function showOf({ title, cover: coverImg, userId, storeId, productIds }: LiveRoom): LiveShow {
  const [emoji] = productIds.map((id) => goodsOf(id)!.product.emoji)
  return {
    title,
    coverImg,
    headerImg: personOf(userId).picture,
    type: 1,
    storeName: storeOf(storeId)?.name,
    userId,
    pasterImg: posterPicture({
      title: '下单立减',
      emojis: [emoji],
      look: 'red',
      width: 220,
      height: 480,
    }),
  }
}

const infoOf = (room: LiveRoom): LiveInfo => ({
  ...showOf(room),
  status: liveStatus(room),
  pauseTime: isPaused(room) ? room.pausedAt! : 0,
  nickname: personOf(room.userId).name,
  playAddress: liveStatus(room) === liveStatuses.announced ? undefined : filmAddress(room, 'live'),
})

const partsOf = ({ id }: LiveRoom) => [1, 2, 3].slice(0, 1 + (id % 3))
const replayOf = (room: LiveRoom): LiveReplay => ({
  ...showOf(room),
  watchNum: memberCountOf(room),
  productCount: room.productIds.length,
  replayAddresses:
    liveStatus(room) === liveStatuses.ended
      ? partsOf(room).map((part) => ({ replayAddress: filmAddress(room, `replay${part}`) }))
      : [],
})

function setReminder(liveId: unknown, member: Member, isWanted: boolean) {
  const room = roomOf(liveId)
  dropRows(liveReminders, (row) => row.memberId === member.id && row.liveId === room.id)
  if (!isWanted) return
  if (liveStatus(room) !== liveStatuses.announced) throw refuse('直播已开始，快去看看吧')
  liveReminders.push({ liveId: room.id, memberId: member.id })
}

let signed = 0
export const alternatives = defineAlternatives({
  /** The address of a stream may have a new signature in each response. */
  'GET /live-web/frontapi/livestream/live/info/get': ({ data }) => {
    if (data.playAddress) data.playAddress += `?sign=${++signed}`
  },
  'GET /live-web/frontapi/livestream/live/replay/get': ({ data }) => void delete data.productCount,
  'GET /live-web/frontapi/livestream/liveproduct/count/get': (response) => ({ ...response, data: null }),
})

export default services({
  'GET /live-web/frontapi/livestream/live/info/get': ({ query }) => infoOf(roomOf(query.liveId)),
  'GET /live-web/frontapi/livestream/live/replay/get': ({ query }) => replayOf(roomOf(query.liveId)),
  'GET /live-web/frontapi/livestream/livedata/info/get': ({ query }): LiveFigures => {
    const room = roomOf(query.liveId)
    return { giveLikeNum: room.likes, watchNum: memberCountOf(room) }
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

  'POST /live-web/frontapi/livestream/livereport/info/add': needsLogin(({ body, member }) => {
    const reason = settingLists.LIVE_REPORT_TYPE[body.reportType]
    if (!reason) throw refuse('请选择举报原因')
    const remark = String(body.remark ?? '').slice(0, 200)
    const pictures = [body.pics ?? []].flat().map(String)
    const report = { liveId: roomOf(body.liveId).id, memberId: member.id, reason, remark, pictures }
    // After a lost response, the app sends the same report again. It is saved only once.
    if (!liveReports.some((sent) => JSON.stringify(sent) === JSON.stringify(report))) liveReports.push(report)
  }),

  'GET /live-web/frontapi/common/product/living/list': ({ query }) =>
    listOf(query.mpIds).flatMap((mpId) => {
      const room = liveRooms.find((room) => isOnAir(room) && room.productIds.includes(Number(mpId)))
      return room ? { mpId: Number(mpId), liveId: room.id } : []
    }),

  'GET /live-web/frontapi/productdetail/store/live/get': ({ query, member }): ProductLiveInfo | undefined => {
    const rooms = liveRooms.filter(({ storeId }) => storeId === Number(query.storeId))
    const running = rooms.find(isOnAir)
    const next = rooms
      .filter((room) => liveStatus(room) === liveStatuses.announced)
      .toSorted((a, b) => a.startTime - b.startTime)[0]
    if (!running && !next) return undefined
    return {
      progress: running && { liveId: running.id },
      progressProducts: running && shownNow(running, query.areaCode),
      trailer: next && {
        liveId: next.id,
        expectStartTime: timeText(next.startTime),
        isSubscribed: wantsReminder(next.id, member) ? 1 : 0,
      },
    }
  },

  'GET /live-web/frontapi/livearea/square/list': ({ query }) => paged(square(query), query, rowOf),
  'GET /live-web/frontapi/livearea/follow/list': ({ query, member }) => {
    const followed = square(query).filter(({ userId }) => member && isFollowing(member.id, userId))
    return paged(followed, query, rowOf)
  },
  'GET /live-web/frontapi/livearea/predict/list': ({ query, member }) => {
    const announced = found(liveStatuses.announced, query).toSorted((a, b) => a.startTime - b.startTime)
    return paged(announced, query, (room) => previewOf(room, member))
  },
  'POST /live-web/frontapi/livearea/subscribe/update': needsLogin(({ body, member }) =>
    setReminder(body.refId, member, !!body.subscribe),
  ),
  'POST /live-web/frontapi/common/subscribe/add': needsLogin(({ body, member }) =>
    setReminder(body.liveId, member, true),
  ),
  'POST /live-web/frontapi/common/subscribe/delete': needsLogin(({ body, member }) =>
    setReminder(body.liveId, member, false),
  ),
})
