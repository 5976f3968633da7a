import { send } from '@/kit/http'
import { systemInfo } from '@/kit/system'
import { joinUrl } from './join-url'
import { mendAnswer } from './request/mend-answer'
import { heedServerClock } from './server-clock'
import { apiBaseUrl, gameServerUrl, settings } from './settings'

export interface GameReply<T = any> {
  /** 200 is success, now as a number, now as text. */
  code: number | string
  msg?: string
  data: T
}

/** The two mini-games have a server of their own, which knows nothing of our login. The pages judge its replies. */
const request = {
  post: async <T = any>(path: string, body: object = {}): Promise<GameReply<T>> => {
    const reply = await send({ url: joinUrl(gameServerUrl, path), method: 'POST', data: body, form: true })
    heedServerClock(reply.header)
    mendAnswer(reply.data)
    return reply.data as GameReply<T>
  },
}

/** What every part of the app may read by name. */
export const globalData = {
  settings,
  request,
  apiBaseUrl,
  systemInfo,
  /** Filled by the router after every page change. */
  locationUrl: { locationUrlFrom: '', locationUrlTo: '', routerName: '' },
  /** What the page on top wants to be shared as. */
  mpShare: { title: '', path: '', imageUrl: '' },
}
