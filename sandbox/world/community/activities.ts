import { activityThemes } from '@/api/codes/community'
import { posterPictureUrl, type PosterLook, type Scene } from '../../pictures/picture-urls'
import { day, hour, now, startOfDay } from '../tools/clock'
import { table } from '../tools/table'

/** Event for which members can register, such as a camping course. */
export interface Activity {
  id: number
  name: string
  /** Theme of the event: one of `activityThemes`. */
  type: number
  picture: string
  /** Square version of `picture` for shared posters and chat messages. */
  squarePicture: string
  /** Price for each person, in yuan. 0 means free. */
  price: number
  /** Number of invented participants. Members who register are in `activityRegistrations`. */
  guests: number
  /** Largest number of participants. 0 means no limit. */
  limit: number
  description: string
  /** Period in which members can register. */
  registration: [start: number, end: number]
  /** Period in which the event takes place. */
  period: [start: number, end: number]
}

interface DemoActivity {
  name: string
  type: number
  price?: number
  cover: [text: string, look: PosterLook, scene: Scene, emojis: string[]]
  /** Numbers of days from today until the registration opens, the registration closes, and the event begins. */
  days: [opens: number, closes: number, begins: number]
  /** Length of the event in hours. */
  hours: number
}

const demoActivities: DemoActivity[] = [
  {
    name: '周末露营新手课：从搭帐篷到收营地',
    type: activityThemes.learning,
    price: 39,
    cover: ['手把手教你搭', 'sport', 'hills', ['⛺', '🔦']],
    days: [-3, 4, 5],
    hours: 6,
  },
  {
    name: '草莓园采摘日：摘多少带走多少',
    type: activityThemes.enjoying,
    price: 68,
    cover: ['带上孩子来', 'beauty', 'sun', ['🍓', '🧺']],
    days: [-5, 2, 3],
    hours: 4,
  },
  {
    name: '露营好物交换集市',
    type: activityThemes.using,
    cover: ['闲置换新欢', 'green', 'hills', ['🎒', '🧢']],
    days: [2, 9, 10],
    hours: 5,
  },
  {
    name: '咖啡品鉴会：一次喝懂三种产地',
    type: activityThemes.learning,
    cover: ['名额二十位', 'drink', 'arch', ['☕', '🥐']],
    days: [-2, 6, 7],
    hours: 2,
  },
  {
    name: '读书夜谈：慢下来的生活',
    type: activityThemes.thinking,
    cover: ['带一本书来', 'night', 'plain', ['📚', '💡']],
    days: [-1, 8, 8],
    hours: 3,
  },
  {
    name: '城市骑行打卡月',
    type: activityThemes.enjoying,
    cover: ['骑满百公里有礼', 'blue', 'hills', ['🚲', '🧢']],
    days: [-6, 12, -4],
    hours: 24 * 20,
  },
]

export const activities = table<Activity>(
  'activities',
  () =>
    demoActivities.map(({ name, type, price = 0, cover: [text, look, scene, emojis], days, hours }, index) => {
      const today = startOfDay() + 10 * hour
      const [opens, closes, begins] = days.map((days) => today + days * day)
      const title = name.split('：')[0]
      return {
        id: 7001 + index,
        name,
        type,
        picture: posterPictureUrl({ title, text, look, scene, emojis, width: 440, height: 360 }),
        squarePicture: posterPictureUrl({ title, text, look, scene, emojis, width: 440, height: 440 }),
        price,
        guests: 12 + 7 * index,
        limit: index === 3 ? 33 : index % 2 ? 60 : 0,
        description: `<p>${text}。</p><p>请提前10分钟到场签到，雨天照常举行。</p><p>如不能参加，请在报名截止前取消，把名额留给其他人。</p>`,
        registration: [opens, closes],
        period: [begins, begins + hours * hour],
      }
    }),
  { isKept: false },
)

export interface ActivityRegistration {
  id: number
  activityId: number
  memberId: number
  name?: string
  mobile?: string
  remark?: string
  appliedAt: number
  isCancelled?: boolean
}

export const activityRegistrations = table<ActivityRegistration>('activity-registrations', () => [
  { id: 1, activityId: 7001, memberId: 10001, appliedAt: now() - day },
])
