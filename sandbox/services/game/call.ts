import { Refusal, Reply, type Call } from '../../service'
import { playerOf, readGameKey, type Player } from '../../world'

/** The games' server tells success by the number 200, and the player what has happened by `msg`. */
export const gameReply = (data?: unknown, msg = '', code = 200) => new Reply({ code, msg, data })

export const refuseGame = (msg: string, code = 1) => new Refusal({ code, msg })

/** The player is who the `uid` was given to, as long as it lasts. */
export const needsPlayer = (answer: (call: Call & { player: Player }) => unknown) => (call: Call) => {
  const memberId = readGameKey(call.body.uid, 'play')
  if (!memberId) throw refuseGame('登录已过期，请重新进入', 401)
  return answer({ ...call, player: playerOf(memberId) })
}
