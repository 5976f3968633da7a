import type { Id } from './types'

/**
 * The talk in a live room goes over a socket at `/live-web/im`, each message as JSON. A phone that hears nothing for 12
 * seconds connects anew, so the server says something every few seconds, such as `liveData`.
 */

/** What phones send, each with a number `n` of its own. A `group` is a live's id. */
export type ChatOrder =
  /** With what `im/sig/get` has answered, and the `sdkAppId` of `appinfo/get`. Two phones of one member are both let in. */
  | { login: { appId?: Id; userId: string; userSig: string } }
  /** Others read the name in the member's record, or anybody could speak as the host. */
  | { profile: { nick: string } }
  /** Before the live begins, too, to hear its "start". What was said earlier isn't told. */
  | { join: { group: string } }
  /** A line for all others in the room: its sender shows it by themselves. Sent again under its `id`, it counts once. */
  | { text: { group: string; text: string; id: string } }
  /**
   * `data` is a `Praise` as JSON text, for all others in the room. The server adds its likes to the room's, and passes on
   * nothing else: an "end" is the host's to say.
   */
  | { custom: { group: string; data: string } }
  | { quit: { group: string } }
  | { logout: object }

/** To each order, whose `n` it repeats. The shopper reads the message of a refusal. */
export interface ChatAnswer {
  re: number
  ok: boolean
  message?: string
}

/** What the server says of its own accord. */
export interface ChatNews {
  messages?: {
    list: {
      type: 'text' | 'custom'
      /** The sender's id, shown where there is no `nick`. */
      from: string
      nick?: string
      /** A `text`, or as `data` a `LiveCustomMessage` as JSON text. */
      payload?: { text?: string; data?: string }
    }[]
  }
  /** How many are in a room now, with the host. */
  groups?: { list: { groupID: string; memberCount?: number }[] }
}

/**
 * What the host's side says to a room, and viewers to each other beside their lines. The records tell the same by then:
 * they may be asked at once.
 */
export interface LiveCustomMessage {
  /**
   * "start", "pause" and "end" are the stream's: "start" ends a pause, too. After "getLiveProductNum" the goods are asked for
   * anew.
   */
  type: 'praise' | 'liveData' | 'start' | 'pause' | 'end' | 'getLiveProductNum'
  /** Of praise: how many likes; absent or 0 counts as 1. */
  likeCount?: number
  /** Of praise: told twice under one id, it counts once. */
  praiseId?: string
  /** All likes so far, and how many watch now, with the host. */
  liveData?: { praiseCount?: number; currentMemberCount?: number }
  /** How many goods the live sells now. */
  productNum?: number
}

export type Praise = Required<Pick<LiveCustomMessage, 'likeCount' | 'praiseId'>> & { type: 'praise' }
