/*
 * Serves the game notices as a paged list and as single articles; the detail service converts the
 * requested id to a number before the lookup, and refuses an id that matches no notice.
 */
import { gameResponse, needsPlayer, refuseGame } from './game-service'
import { paginate, defineServices } from '../../service'
import { gameNotices, noticeHtmlOf } from '../../world'

export default defineServices({
  'POST /app?r=ucenter/helpList': ({ body }) =>
    gameResponse(
      paginate(gameNotices, body).rows.map(({ id, title, film = '' }) => ({ id, title, videourl: film, type: 1 })),
    ),
  'POST /app?r=ucenter/helpdetail': needsPlayer(({ body }) => {
    const notice = gameNotices.find(({ id }) => id === Number(body.id))
    if (!notice) throw refuseGame('这篇公告已经下线')
    return gameResponse({ title: notice.title, article: noticeHtmlOf(notice) })
  }),
})
