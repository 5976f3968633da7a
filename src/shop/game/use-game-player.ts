/*
 * Connects a mini-game's page with the player's account and with the card for sharing the page.
 * Login starts as soon as the composable is called. Befriending and inviting both wait for it, and
 * it also fills in the card.
 */
import { chickenApi, enterGame, type GamePlayer } from '@/api/game'
import { useShareCard } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { useGivenData, useRoute, type PageParams } from '@/kit/pages'
import { shareCard } from '@/kit/share'
import { showRefusal } from '@/utils/failures'
import { apiBaseUrl } from '@/utils/settings'

const games = {
  Chicken: { path: 'pages/chicken/game', title: '来我的养鸡场坐坐，一起攒鸡蛋' },
  OrchardGame: { path: 'pages/orchard/game', title: '来我的果园逛逛，一起种果树' },
}

/** Logs the member in to a mini-game. If the page was opened by another player's invitation, the two become friends. */
export function useGamePlayer(name: keyof typeof games) {
  const { path, title } = games[name]
  const { token } = useGivenData(name)
  const { yquserid } = useRoute<PageParams['Chicken']>().value
  let player: GamePlayer | undefined
  const card = useShareCard()

  async function loadPlayer() {
    // A failed login leaves `player` unset, so the next call tries again.
    player ??= await enterGame(token)
    // The path carries this player's id, which the page of whoever opens it reads as `yquserid`.
    Object.assign(card, { title, path: `${path}?yquserid=${player.userid}` })
    return player
  }
  void loadPlayer()
    .then(() => yquserid && chickenApi.addFriend(yquserid))
    .catch((error) => showRefusal('game friend', error))

  async function invite() {
    const { nickname = '' } = await loadPlayer()
    const summary = `${nickname}请求添加您为好友`
    // `card.path` is set by `loadPlayer`, so this must come after the `await` above.
    const href = `${apiBaseUrl}#/${card.path}`
    try {
      const isSent = await shareCard({ provider: 'weixin', scene: 'WXSceneSession', type: 0, title, summary, href })
      if (isSent) showToast({ title: '分享成功' })
    } catch {
      showToast({ title: '分享失败', icon: 'none' })
    }
  }
  return { invite }
}
