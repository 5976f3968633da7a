/*
 * Holds the live shows, whose times follow the clock instead of being fixed dates. Each show comes
 * with a function for its planned start. `makeLiveRoom` puts it behind getters, so that start and
 * end are worked out whenever they are read, and `liveStatusOf` derives the status from them.
 * `begunAt` and `endedAt` override the plan once a host steps in. The products of a room are found
 * by emoji, so the goods must exist before the table is filled.
 */
import { liveStatuses } from '@/api/codes/live'
import { posterPictureUrl, type PosterLook } from '../../pictures/picture-urls'
import { day, hour, now, currentPeriodOfDays, startOfDay } from '../tools/clock'
import { seededInteger } from '../tools/seeded-random'
import { isOrdinaryProduct, products, type Product } from '../goods/goods'
import { table } from '../tools/table'

export interface LiveRoom {
  id: number
  title: string
  cover: string
  /** Member id of the host. */
  userId: number
  storeId: number
  productIds: number[]
  startTime: number
  endTime: number
  /** Time at which the host really began. Replaces the planned start. */
  begunAt?: number
  /** Time at which the host ended the show early. */
  endedAt?: number
  pausedAt?: number
  likes: number
  viewers: number
  /** Number of invented people who want a reminder. Members who want one are in `liveReminders`. */
  reminders: number
}

function makeLiveRoom(
  id: number,
  title: string,
  userId: number,
  emojis: string[],
  look: PosterLook,
  getStartTime: () => number,
): LiveRoom {
  // A room sells the products with these emojis, then similar products.
  const shown = products.filter(({ emoji }) => emojis.includes(emoji))
  // The second category id decides what counts as similar.
  const kinds = shown.map(({ categoryIds }) => categoryIds[1])
  const alike = products.filter(
    (product) => isOrdinaryProduct(product) && kinds.includes(product.categoryIds[1]) && !shown.includes(product),
  )
  // At least one emoji must belong to a product, since the store is that of the first match. That
  // match is the first in the order of `products`, not of `emojis`. Matches come before similar
  // goods, so the limit of 12 cuts the similar ones first.
  return {
    id,
    title,
    cover: posterPictureUrl({ title: '', emojis: emojis.slice(0, 2), look, scene: 'sun', width: 290, height: 290 }),
    userId,
    storeId: shown[0].storeId,
    productIds: [...shown, ...alike].slice(0, 12).map(({ id }) => id),
    // A stored number would go stale, as the planned start moves on with the clock. Once `begunAt`
    // is set, the start stays fixed.
    get startTime() {
      return this.begunAt ?? getStartTime()
    },
    // A show lasts three hours at most. With a start at 10:00, an `endedAt` of 11:30 ends it then,
    // while 14:00 is cut to 13:00. An `endedAt` of 9:00 belongs to an earlier show in the same
    // room and is ignored, so the next show runs in full.
    get endTime() {
      const end = this.startTime + 3 * hour
      return this.endedAt && this.endedAt >= this.startTime ? Math.min(this.endedAt, end) : end
    },
    likes: seededInteger(300, 4000, 'likes', id),
    viewers: seededInteger(800, 60_000, 'viewers', id),
    reminders: seededInteger(20, 3000, 'reminders', id),
  }
}

/** Some rooms are on air day and night, with a new show every three hours. */
const startOfCurrentShow = () => currentPeriodOfDays(1 / 8).startTime
/**
 * Returns a function, so that the day is looked up at each read. Counting back from midnight, 4
 * hours give 20:00 yesterday.
 */
const startTimeHoursBeforeToday = (hours: number) => () => startOfDay() - hours * hour
/**
 * Day 0 is today: `startTimeInDays(2, 19)` means 19:00 on the day after tomorrow.
 */
const startTimeInDays = (days: number, atHour: number) => () => startOfDay() + days * day + atHour * hour

/**
 * The emojis are separated by spaces. The first two appear on the cover, but all of them select
 * products.
 */
type DemoShow = [title: string, userId: number, emojis: string, look: PosterLook]

const runningShows: DemoShow[] = [
  ['一束花的五种插法，鲜花现剪现发', 10021, '👩 💐 🌷', 'beauty'],
  ['通勤跑鞋开箱，主播跑给你看', 10013, '🏃 👟', 'sport'],
  ['春日连衣裙专场，边试边聊', 10026, '💃 👗 👒', 'rose'],
  ['猕猴桃熟了！教你挑甜的', 10025, '👨‍🌾 🥝 🍊', 'fresh'],
]

const announcedShows: [...DemoShow, days: number, atHour: number][] = [
  ['樱桃季开园，头茬果抢先尝', 10011, '👩‍🌾 🍒', 'fruit', 1, 9],
  ['行李箱怎么装才不乱', 10034, '🧳 🎒', 'bags', 1, 19],
  ['宝宝积木和拼图，玩出专注力', 10015, '👨 🧩 🧸', 'baby', 2, 10],
  ['口红试色：黄皮显白的六支', 10023, '💄 💅', 'rose', 2, 20],
  ['周末骑行路线和装备清单', 10030, '🚲 🥽', 'sport', 3, 9],
  ['开学文具大采购', 10037, '📒 🖋️', 'books', 3, 19],
  ['阳台种菜第一课：从一盆绿植开始', 10033, '🪴 🌱', 'fresh', 4, 10],
  ['衬衫怎么熨，十分钟学会', 10014, '👔 👕', 'clothes', 4, 20],
  ['在家练瑜伽，垫子厚薄有讲究', 10038, '🧘 🏋️', 'drink', 5, 7],
  ['水蜜桃预售：软桃派还是脆桃派', 10025, '🍑 🍈', 'fruit', 6, 19],
]

/** Shows that have ended, latest first. */
const endedShows: DemoShow[] = [
  ['虾蟹到货，活蹦乱跳称给你看', 10021, '🦞 🦀 🦐', 'orange'],
  ['曲奇刚出炉，听这个脆', 10025, '🍪 🧁 🎁', 'snack'],
  ['机械键盘打字声大比拼', 10016, '⌨️ 🖱️', 'digital'],
  ['露营夜话：灯、锅和一张好椅子', 10013, '🔦 ⛺', 'night'],
  ['换一套四件套，睡个好觉', 10023, '🛏️ 🛌', 'home'],
  ['明前龙井，从杀青到入杯', 10036, '🍵 🫖', 'drink'],
  ['草莓大棚一日游', 10011, '🍓 🫐', 'fruit'],
  ['一周便当不重样', 10012, '🥦 🥕 🥚', 'fresh'],
  ['奶爸实测：婴儿车里该放什么', 10015, '🍼 👶', 'baby'],
  ['拍娃用什么相机', 10032, '📷 📹', 'blue'],
  ['铸铁锅开锅全过程', 10012, '🍲 🍳', 'orange'],
  ['羊绒围巾的八种系法', 10026, '🧣 🧤', 'bags'],
  ['新手入门羽毛球拍', 10038, '🏸 🎾', 'green'],
  ['精酿小麦啤酒怎么倒才有泡沫', 10036, '🍺 🍷', 'snack'],
  ['给猫主子让座：藤编收纳筐开箱', 10022, '🧺 🕯️', 'home'],
  ['水彩小课堂：画一颗柠檬', 10037, '🎨 🖍️', 'books'],
  ['皮鞋保养，穿三年还像新的', 10014, '👞 👢', 'bags'],
  ['菌子季：认识五种鲜菇', 10021, '🍄 🌽', 'fresh'],
]

/**
 * The order decides the ids, which count up from 8007, and the ids seed the invented numbers of
 * likes and viewers. A show inserted in the middle would change both for those after it. Ended
 * shows lie 17 hours apart, starting 30 hours before today's midnight.
 */
const moreShows = [
  ...runningShows.map((show) => ({ show, starts: startOfCurrentShow })),
  ...announcedShows.map(([title, userId, emojis, look, days, atHour]) => ({
    show: [title, userId, emojis, look] satisfies DemoShow,
    starts: startTimeInDays(days, atHour),
  })),
  ...endedShows.map((show, index) => ({ show, starts: startTimeHoursBeforeToday(30 + 17 * index) })),
]

export const liveRooms = table<LiveRoom>(
  'live-rooms',
  () => [
    makeLiveRoom(8001, '果园现场直播：今早采摘，今天发货', 10011, ['👩‍🌾', '🍓'], 'fruit', startOfCurrentShow),
    makeLiveRoom(8002, '换季穿搭：小个子也能穿的大衣怎么选', 10014, ['💁‍♀️', '🧥'], 'clothes', startOfCurrentShow),
    makeLiveRoom(8003, '新手露营装备，三件就够了', 10013, ['🙋‍♂️', '⛺'], 'sport', startTimeInDays(2, 19)),
    makeLiveRoom(8004, '敏感肌洁面实测，十款横评', 10035, ['👩‍🔬', '🫧'], 'beauty', startTimeInDays(1, 20)),
    makeLiveRoom(8005, '周末厨房：一口锅做三道菜', 10012, ['👨‍🍳', '🍳'], 'snack', startTimeHoursBeforeToday(4)),
    makeLiveRoom(8006, '耳机怎么挑？降噪效果当场听', 10016, ['🧑‍💻', '🎧'], 'digital', startTimeHoursBeforeToday(28)),
    ...moreShows.map(({ show: [title, userId, emojis, look], starts }, index) =>
      makeLiveRoom(8007 + index, title, userId, emojis.split(' '), look, starts),
    ),
  ],
  { isKept: false },
)

/**
 * The start belongs to the show and the end doesn't, so at the moment when one three-hour show
 * gives way to the next, the room counts as running.
 */
export function liveStatusOf({ startTime, endTime }: LiveRoom) {
  if (now() < startTime) return liveStatuses.announced
  return now() < endTime ? liveStatuses.running : liveStatuses.ended
}

export const isOnAir = (room: LiveRoom) => liveStatusOf(room) === liveStatuses.running
/**
 * A pause counts only if it isn't older than the current start. Otherwise a pause from an earlier
 * show would carry over into the next one in the same room.
 */
export const isLivePaused = (room: LiveRoom) => isOnAir(room) && (room.pausedAt ?? 0) >= room.startTime

/** Returns the live room with this id if it sells the product. */
export const findLiveRoomSelling = ({ id }: Product, liveId: unknown) =>
  liveRooms.find((room) => room.id === Number(liveId) && room.productIds.includes(id))

export interface LiveRoomComplaint {
  liveId: number
  memberId: number
  reason: string
  remark: string
  pictures: string[]
}
export const liveRoomComplaints = table<LiveRoomComplaint>('live-reports', () => [], { isKept: false })

export const liveReminders = table<{ liveId: number; memberId: number }>('live-reminders', () => [])
