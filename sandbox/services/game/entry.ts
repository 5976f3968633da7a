import { gameResponse, refuseGame } from './game-service'
import { needsLogin, refuse, defineServices } from '../../service'
import {
  addGameTransaction,
  browseReward,
  browseTasks,
  gameTransactionsToday,
  finishBrowseTask,
  addGameKey,
  findOrAddPlayer,
  playerProfileOf,
  consumeGameKey,
} from '../../world'

/**
 * Calls by which a member enters the mini-games, and by which the shop rewards players for looking at its pages.
 *
 * The login takes three steps. The shop gives the app a first key. The games' server exchanges the first key for a
 * second one, and the second for the key that all calls of the games need. The first two keys can be used once.
 */
export default defineServices({
  'GET /membra-web/frontapi/game/getTokenByUserId': needsLogin(({ member }) => addGameKey(member.id, 'entry')),
  'POST /app?r=api/h5apilogin': ({ body }) => {
    const memberId = consumeGameKey(body.token, 'entry')
    if (!memberId) throw refuseGame('登录信息已失效')
    return gameResponse({ token: addGameKey(memberId, 'login') })
  },
  'POST /app?r=ucenter/getUserinfo': ({ body }) => {
    const memberId = consumeGameKey(body.uid, 'login')
    if (!memberId) throw refuseGame('登录信息已失效')
    const player = findOrAddPlayer(memberId)
    return gameResponse({ token: addGameKey(memberId, 'play'), userid: player.id, ...playerProfileOf(player) })
  },

  'POST /membra-web/frontapi/game/reward/add': needsLogin(({ body, member }) => {
    const task = browseTasks.find(({ type }) => type === Number(body.type))
    if (!task) throw refuse('任务不存在')
    if (gameTransactionsToday(member.id, task.action).length >= browseReward.perDay)
      throw refuse('今天的奖励已经领完了')
    if (!finishBrowseTask(member.id, task)) throw refuse('浏览时间不足，请重新开始任务')
    addGameTransaction(member.id, task.goods, browseReward.amount, [task.action, '浏览商城'])
  }),
})
