// The chat of a live room uses a socket at `/live-web/im`. Each message is JSON.
// The app reconnects if it receives nothing for 12 seconds. So the server has to send something every few seconds, such
// as `liveData`.
import type { Id } from './types'

/**
 * Messages from the app to the chat server. Each also has a number `n` of its own. `group` is the id of the live
 * stream.
 */
export type ChatRequest =
  /**
   * Logs in to the chat, with the data from `im/sig/get` and the `sdkAppId` from `appinfo/get`. The server must accept
   * several phones of one member at the same time.
   */
  | { login: { appId?: Id; userId: string; userSig: string } }
  /**
   * Sends the member's nickname. The server must show others the name in the member's record instead, or else anybody
   * could pose as the host.
   */
  | { profile: { nick: string } }
  /**
   * Enters a live room. The app also does this before the stream begins, to receive its "start". The server must not
   * send earlier messages, or else the app would show them again after each lost connection.
   */
  | { join: { group: string } }
  /**
   * Sends a chat line to all others in the room. The sender's app shows the line by itself. If the server receives a
   * line with the same `id` again, it must confirm the line, but not send it to the others again.
   */
  | { text: { group: string; text: string; id: string } }
  /**
   * Sends likes to all others in the room. `data` is a `Praise` as JSON text. The server adds the likes to the room's
   * total. The server must not forward other types of messages, since only the host may send an "end", for example.
   */
  | { custom: { group: string; data: string } }
  | { quit: { group: string } }
  | { logout: object }

/**
 * Response of the chat server to each `ChatRequest`. `re` repeats the number `n` of the request. If the server refuses
 * the login, the room or a chat line, the shopper sees the `message`.
 */
export interface ChatResponse {
  re: number
  ok: boolean
  message?: string
}

/** Messages that the chat server sends on its own, not as the response to a request. */
export interface ChatNews {
  messages?: {
    list: {
      type: 'text' | 'custom'
      /** Id of the sender. Shown if `nick` is missing. */
      from: string
      nick?: string
      /** Content of the message: a chat line as `text`, or a `LiveCustomMessage` as JSON text in `data`. */
      payload?: { text?: string; data?: string }
    }[]
  }
  /** Number of people in each room now, including the host. */
  groups?: { list: { groupID: string; memberCount?: number }[] }
}

/**
 * A message about the live stream from the host's side, or likes from another viewer. The services must already return
 * the new state when the message is sent, since the app may reload at once.
 */
export interface LiveCustomMessage {
  /**
   * "start", "pause" and "end" are about the video stream. "start" also ends a pause. After "getLiveProductNum", the
   * app reloads the goods.
   */
  type: 'praise' | 'liveData' | 'start' | 'pause' | 'end' | 'getLiveProductNum'
  /** Number of likes, in a message of type "praise". 0 or missing means 1 like. */
  likeCount?: number
  /** Id of a message of type "praise". The server must count the likes once if the same id comes again. */
  praiseId?: string
  /** Numbers in a message of type "liveData": all likes so far, and the people watching now, including the host. */
  liveData?: { praiseCount?: number; currentMemberCount?: number }
  /** Number of products that are sold in the stream now, in a message of type "getLiveProductNum". */
  productNum?: number
}

export type Praise = Required<Pick<LiveCustomMessage, 'likeCount' | 'praiseId'>> & { type: 'praise' }
