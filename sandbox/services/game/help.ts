import { gameResponse, needsPlayer, refuseGame } from './call'
import { pageOf, services } from '../../service'
import { gameNotices, noticeHtml } from '../../world'

export default services({
  'POST /app?r=ucenter/helpList': ({ body }) =>
    gameResponse(
      pageOf(gameNotices, body).rows.map(({ id, title, film = '' }) => ({ id, title, videourl: film, type: 1 })),
    ),
  'POST /app?r=ucenter/helpdetail': needsPlayer(({ body }) => {
    const notice = gameNotices.find(({ id }) => id === Number(body.id))
    if (!notice) throw refuseGame('这篇公告已经下线')
    return gameResponse({ title: notice.title, article: noticeHtml(notice) })
  }),
})
