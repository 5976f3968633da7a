/*
 * Serves the sandbox's live streams: details and replays of a room, its goods, complaints,
 * reminders, and the lists of running, followed and announced rooms. Handlers that are given a
 * room's id look it up with `existingLiveRoom`, which refuses unknown ids, and small row builders
 * then turn the room into the shape that the app expects. A room's place in a list follows from
 * `liveStatusOf`, which is asked anew for each request. Reminders and complaints are kept in
 * shared arrays, and the three reminder endpoints all write through `setReminder`.
 */
import type { LivePreview, LiveRoom as LiveRow } from '@/api/live'
import { liveStatuses } from '@/api/codes/live'
import type { LiveFigures, LiveGoods, LiveInfo, LiveReplay, LiveShow } from '@/api/live-room'
import type { ProductLiveInfo } from '@/api/product'
import { audienceCountOf, peopleCountOf } from '../live/live-chat'
import { makeChatSignature } from '../live/signature'
import { pictureRootPath, posterPictureUrl } from '../pictures/picture-urls'
import { toList, needsLogin, defineAlternatives, pageResponse, refuse, defineServices } from '../service'
import {
  dropRows,
  productAndSkuById,
  isFollowing,
  isOnAir,
  isLivePaused,
  singleStoreFilter,
  liveReminders,
  liveRoomComplaints,
  liveRooms,
  liveStatusOf,
  nameAndPictureOf,
  priceOf,
  settingLists,
  storeById,
  timeText,
  type LiveRoom,
  type Member,
} from '../world'

/**
 * Prices the first SKU of at most two products for the shopper's region. With a sale price of 30
 * and a promotion at 25, `price` is 25 and `salePriceWithTaxSnapshot` stays 30. Without a
 * promotion both are 30. Every product id of a room has to exist among the products, since the
 * lookup isn't checked.
 */
const liveCardGoods = ({ productIds }: LiveRoom, areaCode: unknown) =>
  productIds.slice(0, 2).map((id) => {
    const { product } = productAndSkuById(id)!
    const { sale, promotion } = priceOf(product, product.skus[0], areaCode)
    return { pictureUrl: product.pictures[0], price: promotion?.price ?? sale, salePriceWithTaxSnapshot: sale }
  })

/**
 * For a guest the member id is undefined, which matches none of the rows that `setReminder`
 * stores.
 */
const hasReminder = (liveId: number, member?: Member) =>
  liveReminders.some((reminder) => reminder.liveId === liveId && reminder.memberId === member?.id)

/**
 * Takes ids as text or number, since query values arrive as text. A missing id becomes NaN, which
 * equals no room's id, so it is refused like an unknown one.
 */
function existingLiveRoom(liveId: unknown) {
  const room = liveRooms.find(({ id }) => id === Number(liveId))
  if (!room) throw refuse('直播间不存在')
  return room
}

/**
 * Returns the live rooms with this status. `query.name` is searched in their titles and in the names of their hosts and
 * stores.
 */
const findLiveRooms = (status: number, query: Record<string, any>) =>
  liveRooms
    .filter(singleStoreFilter(query))
    .filter(
      (room) =>
        liveStatusOf(room) === status &&
        [room.title, nameAndPictureOf(room.userId).name, storeById(room.storeId)?.name]
          .join('\n')
          .includes(String(query.name ?? '').trim()),
    )

/**
 * Returns the live rooms that are on air, those with the most viewers first. The ended rooms follow, the newest first.
 */
const runningAndEndedRooms = (query: Record<string, any>) => [
  ...findLiveRooms(liveStatuses.running, query).toSorted((a, b) => peopleCountOf(b) - peopleCountOf(a)),
  ...findLiveRooms(liveStatuses.ended, query).toSorted((a, b) => b.startTime - a.startTime),
]

const liveRoomRow = (room: LiveRoom): LiveRow => ({
  id: room.id,
  status: liveStatusOf(room),
  coverImg: room.cover,
  headerImg: nameAndPictureOf(room.userId).picture,
  title: room.title,
  watchNum: audienceCountOf(room),
})

/**
 * `subscribeNum` adds the stored reminders to the room's own starting figure: with `reminders` at
 * 120 and two members waiting, it is 122. The member's own reminder is already among them, so the
 * app must not add it again.
 */
const livePreviewOf = (room: LiveRoom, member?: Member): LivePreview => ({
  id: room.id,
  coverImg: room.cover,
  expectStartTime: timeText(room.startTime),
  title: room.title,
  headerImg: nameAndPictureOf(room.userId).picture,
  storeName: storeById(room.storeId)?.name ?? '',
  subscribe: hasReminder(room.id, member) ? 1 : 0,
  subscribeNum: room.reminders + liveReminders.filter(({ liveId }) => liveId === room.id).length,
})

const liveStreamUrl = ({ id }: LiveRoom, name: string) => `${pictureRootPath}live/${id}/${name}.m3u8`

/**
 * Only the first product's emoji appears on the poster, yet each id is looked up, so all of them
 * have to be known products.
 */
function commonLiveFieldsOf({ title, cover: coverImg, userId, storeId, productIds }: LiveRoom): LiveShow {
  const [emoji] = productIds.map((id) => productAndSkuById(id)!.product.emoji)
  return {
    title,
    coverImg,
    headerImg: nameAndPictureOf(userId).picture,
    type: 1,
    storeName: storeById(storeId)?.name,
    userId,
    pasterImg: posterPictureUrl({
      title: '下单立减',
      emojis: [emoji],
      look: 'red',
      width: 220,
      height: 480,
    }),
  }
}

/**
 * A `pauseTime` of 0 means that the live isn't paused. The play address is left out before the
 * start, but an ended room still has one.
 */
const liveInfoOf = (room: LiveRoom): LiveInfo => ({
  ...commonLiveFieldsOf(room),
  status: liveStatusOf(room),
  pauseTime: isLivePaused(room) ? room.pausedAt! : 0,
  nickname: nameAndPictureOf(room.userId).name,
  playAddress: liveStatusOf(room) === liveStatuses.announced ? undefined : liveStreamUrl(room, 'live'),
})

/**
 * Gives a room one to three replay parts, depending on its id, so that the app meets replays of
 * different lengths. Id 1001 leaves a remainder of 2 and gets parts 1, 2 and 3, while id 1002
 * leaves 0 and gets part 1 only.
 */
const replayPartNumbersOf = ({ id }: LiveRoom) => [1, 2, 3].slice(0, 1 + (id % 3))
/**
 * The list of replay addresses stays empty until the room has ended.
 */
const liveReplayOf = (room: LiveRoom): LiveReplay => ({
  ...commonLiveFieldsOf(room),
  watchNum: peopleCountOf(room),
  productCount: room.productIds.length,
  replayAddresses:
    liveStatusOf(room) === liveStatuses.ended
      ? replayPartNumbersOf(room).map((part) => ({ replayAddress: liveStreamUrl(room, `replay${part}`) }))
      : [],
})

/**
 * Removes the member's reminder for this room before adding one, so repeated requests leave a
 * single row and `subscribeNum` counts each member once.
 */
function setReminder(liveId: unknown, member: Member, isWanted: boolean) {
  const room = existingLiveRoom(liveId)
  dropRows(liveReminders, (row) => row.memberId === member.id && row.liveId === room.id)
  // Stands before the status check, so a reminder can still be cancelled after the live has
  // started.
  if (!isWanted) return
  if (liveStatusOf(room) !== liveStatuses.announced) throw refuse('直播已开始，快去看看吧')
  liveReminders.push({ liveId: room.id, memberId: member.id })
}

/**
 * Counts across all requests, so that no two responses carry the same stream address: the first
 * ends in `?sign=1`, the next in `?sign=2`. An app that compares whole addresses would take them
 * for different streams.
 */
let signatureCount = 0
export const alternatives = defineAlternatives({
  /** A real service may add a new signature to the URL of a stream in each response. */
  'GET /live-web/frontapi/livestream/live/info/get': ({ data }) => {
    // An announced room has no play address yet, and appending to undefined would produce a bogus
    // one.
    if (data.playAddress) data.playAddress += `?sign=${++signatureCount}`
  },
  'GET /live-web/frontapi/livestream/live/replay/get': ({ data }) => void delete data.productCount,
  'GET /live-web/frontapi/livestream/liveproduct/count/get': (response) => ({ ...response, data: null }),
})

export default defineServices({
  'GET /live-web/frontapi/livestream/live/info/get': ({ query }) => liveInfoOf(existingLiveRoom(query.liveId)),
  'GET /live-web/frontapi/livestream/live/replay/get': ({ query }) => liveReplayOf(existingLiveRoom(query.liveId)),
  'GET /live-web/frontapi/livestream/livedata/info/get': ({ query }): LiveFigures => {
    const room = existingLiveRoom(query.liveId)
    return { giveLikeNum: room.likes, watchNum: peopleCountOf(room) }
  },
  'GET /live-web/frontapi/livestream/liveproduct/info/list': ({ query }): LiveGoods[] =>
    existingLiveRoom(query.liveId).productIds.map((mpId) => {
      const { name, pictures } = productAndSkuById(mpId)!.product
      return { mpId, mpName: name, pictureUrl: pictures[0] }
    }),
  'GET /live-web/frontapi/livestream/liveproduct/count/get': ({ query }) => ({
    count: existingLiveRoom(query.liveId).productIds.length,
  }),
  'GET /live-web/frontapi/living/im/sig/get': needsLogin(({ member }) => ({
    userId: member.id,
    userSig: makeChatSignature(member.id),
  })),

  'POST /live-web/frontapi/livestream/livereport/info/add': needsLogin(({ body, member }) => {
    // The type has to be a key of the reasons in the settings. The text of the reason is saved,
    // not its key.
    const reason = settingLists.LIVE_REPORT_TYPE[body.reportType]
    if (!reason) throw refuse('请选择举报原因')
    const remark = String(body.remark ?? '').slice(0, 200)
    // Accepts a list of pictures, a single one or none: `'a'` becomes `['a']`, and a missing field
    // becomes an empty list.
    const pictures = [body.pics ?? []].flat().map(String)
    // The duplicate check below compares reports as JSON text, which depends on the order of the
    // fields. Any other code that saves complaints would have to keep this order. An unknown room
    // is refused here, before anything is saved.
    const report = { liveId: existingLiveRoom(body.liveId).id, memberId: member.id, reason, remark, pictures }
    // After a lost response, the app sends the same complaint again. It is saved only once.
    if (!liveRoomComplaints.some((sent) => JSON.stringify(sent) === JSON.stringify(report)))
      liveRoomComplaints.push(report)
  }),

  'GET /live-web/frontapi/common/product/living/list': ({ query }) =>
    toList(query.mpIds).flatMap((mpId) => {
      // Takes the first room on air that offers the product. A product without one yields an empty
      // array, which `flatMap` drops, so the answer may have fewer rows than the request has ids.
      const room = liveRooms.find((room) => isOnAir(room) && room.productIds.includes(Number(mpId)))
      return room ? { mpId: Number(mpId), liveId: room.id } : []
    }),

  'GET /live-web/frontapi/productdetail/store/live/get': ({ query, member }): ProductLiveInfo | undefined => {
    const rooms = liveRooms.filter(({ storeId }) => storeId === Number(query.storeId))
    const running = rooms.find(isOnAir)
    // Of several announced rooms, the one that starts soonest becomes the trailer.
    const next = rooms
      .filter((room) => liveStatusOf(room) === liveStatuses.announced)
      .toSorted((a, b) => a.startTime - b.startTime)[0]
    // One of the two is enough for an answer. The fields of the other are then undefined.
    if (!running && !next) return undefined
    return {
      progress: running && { liveId: running.id },
      progressProducts: running && liveCardGoods(running, query.areaCode),
      trailer: next && {
        liveId: next.id,
        expectStartTime: timeText(next.startTime),
        isSubscribed: hasReminder(next.id, member) ? 1 : 0,
      },
    }
  },

  'GET /live-web/frontapi/livearea/square/list': ({ query }) =>
    pageResponse(runningAndEndedRooms(query), query, liveRoomRow),
  'GET /live-web/frontapi/livearea/follow/list': ({ query, member }) => {
    // For a guest the condition is undefined for every room, so the list is empty instead of
    // refused. Filtering keeps the order, with running rooms first.
    const followed = runningAndEndedRooms(query).filter(({ userId }) => member && isFollowing(member.id, userId))
    return pageResponse(followed, query, liveRoomRow)
  },
  'GET /live-web/frontapi/livearea/predict/list': ({ query, member }) => {
    // Soonest first, unlike the ended rooms, where the newest start leads.
    const announced = findLiveRooms(liveStatuses.announced, query).toSorted((a, b) => a.startTime - b.startTime)
    return pageResponse(announced, query, (room) => livePreviewOf(room, member))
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
