import { randomBytes } from 'node:crypto'
import { memberById } from '../member/members'
import { day, hour, minute, now, startOfDay } from '../tools/clock'
import { seededRandom } from '../tools/seeded-random'
import { table } from '../tools/table'
import { addGameTransaction, gameTransactions } from './game-transactions'

/** Player of the mini-games, with a chicken that lays eggs and a tree that bears fruit. */
export interface Player {
  /** Random id by which other players know this player. Nobody can guess it. */
  id: string
  memberId: number
  /** Grams of feed that the chicken has eaten for its next egg. */
  eaten: number
  /** Time at which the chicken's meal ends. 0 means that it isn't eating. */
  eatsUntil: number
  /** Number of times that the tree was watered, by the player or by friends. */
  waterings: number
}

const players = table<Player>('players', () => [])

export const chickenRules = { meal: 50, perEgg: 100, eatsFor: 3 * minute }

export function feedChicken(player: Player, at = now()) {
  addGameTransaction(player.memberId, 'siliao', -chickenRules.meal, ['weiyang', '喂养小鸡'], at)
  player.eaten += chickenRules.meal
  player.eatsUntil = at + chickenRules.eatsFor
}

/** Ends the chicken's meal once its time is over. The chicken then lays an egg if it has eaten enough. */
function endMealIfOver(player: Player) {
  if (!player.eatsUntil || player.eatsUntil > now()) return
  if (player.eaten >= chickenRules.perEgg) {
    player.eaten -= chickenRules.perEgg
    addGameTransaction(player.memberId, 'jidan', 1, ['chanjidan', '小鸡下蛋'], player.eatsUntil)
  }
  player.eatsUntil = 0
}

/** Grams of water for one watering. */
export const waterPerWatering = 10
/** Number of waterings with which the tree reaches each level. On the sixth level it bears its first fruit. */
const treeLevels = [0, 2, 5, 9, 14, 20, 28, 36]
const firstFruit = treeLevels[5]
const perFruit = 8

/** Returns the tree's level and the progress towards its next fruit: `grown` of `needed` waterings. */
export function treeProgressOf({ waterings }: Player) {
  const isYoung = waterings < firstFruit
  return {
    level: treeLevels.filter((from) => from <= waterings).length,
    grown: isYoung ? waterings : (waterings - firstFruit) % perFruit,
    needed: isYoung ? firstFruit : perFruit,
  }
}

/** Waters the tree once and returns whether it has borne a fruit. */
export function waterTree(player: Player, at = now()) {
  player.waterings++
  const hasFruit = player.waterings >= firstFruit && !treeProgressOf(player).grown
  if (hasFruit) addGameTransaction(player.memberId, 'guoshi', 1, ['changuoshi', '果树结果'], at)
  return hasFruit
}

function addPlayer(memberId: number, at = now()) {
  const player: Player = { id: randomBytes(8).toString('hex'), memberId, eaten: 0, eatsUntil: 0, waterings: 0 }
  players.push(player)
  addGameTransaction(memberId, 'siliao', 2 * chickenRules.meal, ['xinshou', '新手礼包'], at)
  addGameTransaction(memberId, 'shuidi', 3 * waterPerWatering, ['xinshou', '新手礼包'], at)
  return player
}

/**
 * Demo players with their meals and waterings per day. `firstDay` and `lastDay` count the days back from today. The
 * demo member (10001) hasn't played today, so that today's tasks are still open.
 */
const demoPlayers: [memberId: number, meals: number, waterings: number, firstDay: number, lastDay: number][] = [
  [10001, 3, 9, 3, 1],
  [10002, 4, 7, 5, 0],
  [10011, 2, 8, 3, 0],
  [10012, 4, 6, 3, 0],
  [10013, 1, 5, 2, 0],
  [10014, 2, 5, 1, 0],
  [10015, 1, 3, 1, 0],
  [10016, 2, 3, 0, 0],
]

/** Plays the past days of the demo players, so that new players find harvests and rankings. */
function addDemoPlayers() {
  for (const [memberId, meals, waterings, firstDay, lastDay] of demoPlayers) {
    const player = addPlayer(memberId, startOfDay() - firstDay * day)
    for (let ago = firstDay; ago >= lastDay; ago--) {
      const morning = startOfDay() - ago * day + (ago ? 8 * hour : 0)
      const pace = Math.min(now() - morning, 12 * hour) / (meals + waterings)
      for (let turn = 0; turn < meals + waterings; turn++) {
        const at = morning + (turn + seededRandom('play', memberId, ago, turn)) * pace
        if (turn < meals) {
          addGameTransaction(memberId, 'siliao', chickenRules.meal, ['adsiliao', '收集粮食'], at)
          feedChicken(player, at)
          player.eatsUntil = at
          endMealIfOver(player)
        } else {
          addGameTransaction(memberId, 'shuidi', waterPerWatering, ['adshuidi', '收集水滴'], at)
          addGameTransaction(memberId, 'shuidi', -waterPerWatering, ['jiaoshui', '给果树浇水'], at)
          waterTree(player, at)
        }
      }
    }
  }
}

function allPlayers() {
  if (!players.length) addDemoPlayers()
  players.forEach(endMealIfOver)
  return players
}

/** Returns the member's record as a player. A new record is created when a member comes for the first time. */
export const findOrAddPlayer = (memberId: number) =>
  allPlayers().find((player) => player.memberId === memberId) ?? addPlayer(memberId)

export const isPlayer = (memberId: number) => allPlayers().some((player) => player.memberId === memberId)

export const playerById = (id: unknown) => allPlayers().find((player) => player.id === id)

export const playerProfileOf = ({ memberId }: Player) => {
  const { nickname, headPicUrl } = memberById(memberId)!
  return { nickname, headimg: headPicUrl }
}

/** Returns all players who have harvested since this time, with their harvest, best first. */
export function rankPlayersByHarvest(goods: 'jidan' | 'guoshi', since = 0) {
  const harvest = gameTransactions.filter(
    (line) => line.goods === goods && line.action.startsWith('chan') && line.at >= since,
  )
  const harvestCountOf = (memberId: number) => harvest.filter((line) => line.memberId === memberId).length
  return allPlayers()
    .map((player) => ({ player, num: harvestCountOf(player.memberId) }))
    .filter(({ num }) => num)
    .toSorted((a, b) => b.num - a.num)
}
