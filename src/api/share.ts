import { guidActivityPlatform } from '@/utils/platform'
import { postAgain } from '@/utils/sending'
import type { ShareBizType } from './codes/share'
import type { CodeOf, Id } from './types'

export interface ShareData {
  shareTitle?: string
  shareSummary?: string
  shareImage?: string
  shareHref: string
  shareCode: string
  /** The picture alone: the app draws title and code beneath it. */
  posterImage?: string
  /** A small picture for chats. */
  url60x60?: string
}

/**
 * Makes the member's share code of a thing: `bizValue` is what its kind says. Asked again, it is the
 * same one. Pages ask before anybody shares it.
 */
export const shareCreate = (data: { type: CodeOf<typeof ShareBizType>; bizValue: Id }) =>
  postAgain<ShareData>('/social-web/frontapi/common/share/code/add', { platformId: guidActivityPlatform, ...data })
/** Tells that a way of sharing was chosen: a given coupon waits for the friend from then on. */
export const shareNotify = (data: { shareCode: string }) =>
  postAgain('/social-web/frontapi/common/share/notify/add', data)
