import { guidActivityPlatform } from '@/utils/platform'
import { postWithRetry } from '@/utils/sending'
import type { ShareBizType } from './codes/share'
import type { CodeOf, Id } from './types'

export interface ShareData {
  shareTitle?: string
  shareSummary?: string
  shareImage?: string
  shareHref: string
  shareCode: string
  /** Picture for a poster, without any text. The app adds the title and the QR code below the picture. */
  posterImage?: string
  /** Small picture for a message in a chat. */
  url60x60?: string
}

/**
 * Returns the shopper's share code for a thing, also without a login. `ShareBizType` describes the `bizValue` for each
 * `type`. A repeated request must return the same code, since pages request the code before anything is shared.
 * Exception: a coupon for a friend needs a new code each time.
 */
export const shareCreate = (data: { type: CodeOf<typeof ShareBizType>; bizValue: Id }) =>
  postWithRetry<ShareData>('/social-web/frontapi/common/share/code/add', { platformId: guidActivityPlatform, ...data })
/**
 * Reports that the member has copied the link to a coupon for a friend, or passed the link to another app. From then
 * on, the member can't use the coupon until the code expires or they take the coupon back.
 */
export const shareNotify = (data: { shareCode: string }) =>
  postWithRetry('/social-web/frontapi/common/share/notify/add', data)
