/*
 * Issues the token for the games and rewards a member for looking around, once per game and
 * calendar day, by keeping dated visits in `gameVisits`.
 */
import { needsLogin, refuse, services } from '../service'
import { gameVisits, now, startOfDay, startSession } from '../world'

export default services({
  'GET /membra-web/frontapi/game/getTokenByUserId': needsLogin(({ member }) => startSession(member, 'games')),

  // Looking around is a daily task of each game.
  'POST /membra-web/frontapi/game/reward/add': needsLogin(({ body, member }) => {
    const game = Number(body.type)
    if (game !== 1 && game !== 2) throw refuse('任务不存在')
    // Counting starts at midnight, not 24 hours back, so a visit at 23:59 doesn't block one at
    // 00:01.
    const today = gameVisits.filter(({ rewardedAt }) => rewardedAt >= startOfDay())
    if (today.some((visit) => visit.memberId === member.id && visit.game === game)) throw refuse('今天的奖励已经领过了')
    gameVisits.push({ memberId: member.id, game, rewardedAt: now() })
  }),
})
