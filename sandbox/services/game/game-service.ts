import { Refusal, ResponseFields, type Call } from '../../service'
import { findOrAddPlayer, memberIdByGameKey, type Player } from '../../world'

/**
 * Makes a response of the mini-games' server. Its `code` for success is 200, for a few calls 0. The app shows `msg` to
 * the player.
 */
export const gameResponse = (data?: unknown, msg = '', code = 200) => new ResponseFields({ code, msg, data })

export const refuseGame = (msg: string, code = 1) => new Refusal({ code, msg })

/**
 * Passes the player to `handler`, found by the key in `uid` that was given out at the login. Refuses an expired key.
 */
export const needsPlayer = (handler: (call: Call & { player: Player }) => unknown) => (call: Call) => {
  const memberId = memberIdByGameKey(call.body.uid, 'play')
  if (!memberId) throw refuseGame('登录已过期，请重新进入', 401)
  return handler({ ...call, player: findOrAddPlayer(memberId) })
}
