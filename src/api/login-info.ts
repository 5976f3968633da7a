import { deviceInfoText } from '@/utils/device-info'
import { minCache } from '@/utils/min-cache'
import { orFail, postRecord } from './ask'
import type { Id } from './types'

/** How the shopper came to the app and with which phone. The login store keeps it. */
export interface LoginApiInfo {
  inviteUserId: Id
  /** JSON: what `deviceInfoText` writes. */
  deviceInfo: string
  merchantId: Id
  storeId: Id
  /** The member whose invitation it was: whoever registers by it becomes their customer. */
  agentUserId: Id
}

/** What every login, registration and mobile binding answers. */
export interface LoginResult {
  /** Nothing while `needBind`. */
  ut: string
  /** This login made a new member. */
  isNew?: boolean
  /**
   * An outside account logged in that is nobody's yet, or whose member has no mobile number. No member is made before it
   * is bound: somebody who is logged in may want to bind it to their own.
   */
  needBind?: boolean
  /** Told by each login with another app's account: a binding refers to it, also that of a member who is logged in. */
  unionLoginId?: string
  /** The whole number, to which codes are sent. */
  mobile?: string
}

export const postLogin = (...call: Parameters<typeof postRecord>) => postRecord<LoginResult>(...call).then(orFail)

/** The device text is made afresh, since the phone may have moved or changed networks since the app's start. */
export const withLoginInfo = <T extends object>(own: T, info: LoginApiInfo) => ({
  ...own,
  ...info,
  deviceInfo: deviceInfoText(),
})

/** A member who came by a store's QR code is registered for that store. Laid over `withLoginInfo`. */
export const storeForRegister = (): { storeId?: Id } => {
  const storeId = minCache.get('storeIdForRegister')
  return storeId ? { storeId } : {}
}
