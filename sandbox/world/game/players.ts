import { randomBytes } from 'node:crypto'
import { memberById } from '../member/members'
import { day, hour, minute, now, startOfDay } from '../tools/clock'
import { luck } from '../tools/luck'
import { table } from '../tools/table'
import { bookGame, gameLines } from './game-goods'

export interface Player {
  /** Other players know them by it. Nobody can guess it. */
  id: string
  memberId: number
  /** Grams that the chicken has eaten for its next egg. */
  eaten: number
  /** 0 between two meals. */
  eatsUntil: number
  /** Of the tree, by whomever. */
  waterings: number
}

const players = table<Player>('players', () => [])

export const hen = { meal: 50, perEgg: 100, eatsFor: 3 * minute }

export function feedHen(player: Player, at = now()) {
  bookGame(player.memberId, 'siliao', -hen.meal, ['weiyang', '喂养小鸡'], at)
  player.eaten += hen.meal
  player.eatsUntil = at + hen.eatsFor
}

/** The egg comes when the meal is over. */
function endMeal(player: Player) {
  if (!player.eatsUntil || player.eatsUntil > now()) return
  if (player.eaten >= hen.perEgg) {
    player.eaten -= hen.perEgg
    bookGame(player.memberId, 'jidan', 1, ['chanjidan', '小鸡下蛋'], player.eatsUntil)
  }
  player.eatsUntil = 0
}

/** Drops for one watering. */
export const watering = 10
/** How many waterings a tree of each level has had. The sixth bears the first fruit. */
const levels = [0, 2, 5, 9, 14, 20, 28, 36]
const firstFruit = levels[5]
const perFruit = 8

/** How far the tree is on the way to its next fruit. */
export function treeOf({ waterings }: Player) {
  const isYoung = waterings < firstFruit
  return {
    level: levels.filter((from) => from <= waterings).length,
    grown: isYoung ? waterings : (waterings - firstFruit) % perFruit,
    needed: isYoung ? firstFruit : perFruit,
  }
}

/** Whether the tree has borne a fruit by it. */
export function growTree(player: Player, at = now()) {
  player.waterings++
  const hasFruit = player.waterings >= firstFruit && !treeOf(player).grown
  if (hasFruit) bookGame(player.memberId, 'guoshi', 1, ['changuoshi', '果树结果'], at)
  return hasFruit
}

function addPlayer(memberId: number, at = now()) {
  const player: Player = { id: randomBytes(8).toString('hex'), memberId, eaten: 0, eatsUntil: 0, waterings: 0 }
  players.push(player)
  bookGame(memberId, 'siliao', 2 * hen.meal, ['xinshou', '新手礼包'], at)
  bookGame(memberId, 'shuidi', 3 * watering, ['xinshou', '新手礼包'], at)
  return player
}

/** Meals and waterings a day, and for how many days. The first member finds today's tasks undone. */
const past: [memberId: number, meals: number, waterings: number, firstDay: number, lastDay: number][] = [
  [10001, 3, 9, 3, 1],
  [10002, 4, 7, 5, 0],
  [10011, 2, 8, 3, 0],
  [10012, 4, 6, 3, 0],
  [10013, 1, 5, 2, 0],
  [10014, 2, 5, 1, 0],
  [10015, 1, 3, 1, 0],
  [10016, 2, 3, 0, 0],
]

/** The games have been played before their first visitor comes. */
function playPast() {
  for (const [memberId, meals, waterings, firstDay, lastDay] of past) {
    const player = addPlayer(memberId, startOfDay() - firstDay * day)
    for (let ago = firstDay; ago >= lastDay; ago--) {
      const morning = startOfDay() - ago * day + (ago ? 8 * hour : 0)
      const pace = Math.min(now() - morning, 12 * hour) / (meals + waterings)
      for (let turn = 0; turn < meals + waterings; turn++) {
        const at = morning + (turn + luck('play', memberId, ago, turn)) * pace
        if (turn < meals) {
          bookGame(memberId, 'siliao', hen.meal, ['adsiliao', '收集粮食'], at)
          feedHen(player, at)
          player.eatsUntil = at
          endMeal(player)
        } else {
          bookGame(memberId, 'shuidi', watering, ['adshuidi', '收集水滴'], at)
          bookGame(memberId, 'shuidi', -watering, ['jiaoshui', '给果树浇水'], at)
          growTree(player, at)
        }
      }
    }
  }
}

function allPlayers() {
  if (!players.length) playPast()
  players.forEach(endMeal)
  return players
}

/** Whoever comes for the first time begins to play. */
export const playerOf = (memberId: number) =>
  allPlayers().find((player) => player.memberId === memberId) ?? addPlayer(memberId)

export const isPlayer = (memberId: number) => allPlayers().some((player) => player.memberId === memberId)

export const playerById = (id: unknown) => allPlayers().find((player) => player.id === id)

export const profileOf = ({ memberId }: Player) => {
  const { nickname, headPicUrl } = memberById(memberId)!
  return { nickname, headimg: headPicUrl }
}

/** All who have harvested since then, the best first. */
export function ranking(goods: 'jidan' | 'guoshi', since = 0) {
  const harvest = gameLines.filter((line) => line.goods === goods && line.action.startsWith('chan') && line.at >= since)
  const count = (memberId: number) => harvest.filter((line) => line.memberId === memberId).length
  return allPlayers()
    .map((player) => ({ player, num: count(player.memberId) }))
    .filter(({ num }) => num)
    .toSorted((a, b) => b.num - a.num)
}
