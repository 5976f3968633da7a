import { PhoneError } from '@/kit/failure'
import { send } from '@/kit/http'
import { systemInfo } from '@/kit/system'
import { joinUrl } from './join-url'
import { normalizeResponse } from './request/normalize-response'
import { syncWithServerClock } from './server-clock'
import { apiBaseUrl, gameServerUrl, settings } from './settings'

export interface GameReply<T = any> {
  /**
   * Result of a call to the games' server. Usually 200 for success, as a number or as a text. A few calls use other
   * codes: see `src/api/game.ts`.
   */
  code: number | string
  msg?: string
  data: T
}

/**
 * Client for the server of the two mini-games, which doesn't know the app's login. Doesn't check the `code` of the
 * responses: `src/api/game.ts` does.
 */
const request = {
  post: async <T = any>(path: string, body: object = {}): Promise<GameReply<T>> => {
    const response = await send({ url: joinUrl(gameServerUrl, path), method: 'POST', data: body, form: true })
    syncWithServerClock(response.header)
    const reply = normalizeResponse(response.data) as GameReply<T> | null
    if (reply?.code == null) throw new PhoneError('request:fail') // responses without a code come from a gateway
    return reply
  },
}

/** Data that every part of the app may read by name. */
export const globalData = {
  settings,
  request,
  apiBaseUrl,
  systemInfo,
  /** Addresses of the previous and the current page. The router updates them after every change of page. */
  locationUrl: { locationUrlFrom: '', locationUrlTo: '', routerName: '' },
  /**
   * Title, address and picture for sharing. They belong to the page that was shown last among those that call
   * `useShareCard`.
   */
  mpShare: { title: '', path: '', imageUrl: '' },
}
