import { posterPicture, type PosterLook } from '../../pictures/addresses'
import { day, hour, now, spanOf, startOfDay } from '../tools/clock'
import { luckyNumber } from '../tools/luck'
import { isOrdinary, products } from '../goods/goods'
import { table } from '../tools/table'

export interface LiveRoom {
  id: number
  title: string
  cover: string
  /** The host, a member. */
  userId: number
  storeId: number
  productIds: number[]
  startTime: number
  endTime: number
  /** When the host has begun, ended or interrupted it, whatever was planned. */
  begunAt?: number
  endedAt?: number
  pausedAt?: number
  likes: number
  viewers: number
}

function room(
  id: number,
  title: string,
  userId: number,
  emojis: string[],
  look: PosterLook,
  starts: () => number,
): LiveRoom {
  // A room sells what its cover shows.
  const shown = products.filter(({ emoji }) => emojis.includes(emoji))
  const { storeId, categoryIds } = shown[0]
  const alike = products.filter(
    (product) => isOrdinary(product) && product.categoryIds[0] === categoryIds[0] && !shown.includes(product),
  )
  return {
    id,
    title,
    cover: posterPicture({ title: '', emojis, look, scene: 'sun', width: 290, height: 290 }),
    userId,
    storeId,
    productIds: [...shown, ...alike].slice(0, 12).map(({ id }) => id),
    get startTime() {
      return this.begunAt ?? starts()
    },
    get endTime() {
      const end = this.startTime + 3 * hour
      return this.endedAt && this.endedAt >= this.startTime ? Math.min(this.endedAt, end) : end
    },
    likes: luckyNumber(300, 4000, 'likes', id),
    viewers: luckyNumber(800, 60_000, 'viewers', id),
  }
}

/** Two rooms are always open: each broadcast is followed by the next. */
const lately = () => spanOf(1 / 8).startTime

export const liveRooms = table<LiveRoom>('live-rooms', () => [
  room(8001, '果园现场直播：今早采摘，今天发货', 10011, ['👩‍🌾', '🍓'], 'fruit', lately),
  room(8002, '换季穿搭：小个子也能穿的大衣怎么选', 10014, ['💁‍♀️', '🧥'], 'clothes', lately),
  room(8003, '新手露营装备，三件就够了', 10013, ['🙋‍♂️', '⛺'], 'sport', () => startOfDay() + 2 * day + 19 * hour),
  room(8004, '敏感肌洁面实测，十款横评', 10035, ['👩‍🔬', '🫧'], 'beauty', () => startOfDay() + day + 20 * hour),
  room(8005, '周末厨房：一口锅做三道菜', 10012, ['👨‍🍳', '🍳'], 'snack', () => startOfDay() - 4 * hour),
  room(8006, '耳机怎么挑？降噪效果当场听', 10016, ['🧑‍💻', '🎧'], 'digital', () => startOfDay() - 28 * hour),
])

/** 1 announced, 2 live, 3 to be seen again. */
export const liveStatus = ({ startTime, endTime }: LiveRoom) => (now() < startTime ? 1 : now() < endTime ? 2 : 3)

export const isPaused = (room: LiveRoom) => liveStatus(room) === 2 && (room.pausedAt ?? 0) >= room.startTime

/** Who wants to be told when a room opens. */
export const liveReminders = table<{ liveId: number; memberId: number }>('live-reminders', () => [], { isKept: true })
