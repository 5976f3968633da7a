import { deviceInfoText } from '@/utils/device-info'
import { minCache } from '@/utils/min-cache'
import { requireData, postRecord } from './requests'
import type { Id } from './types'

/**
 * Data sent with each login: the invitation by which the shopper came to the app, and the phone. Kept in the login
 * store.
 */
export interface LoginApiInfo {
  /** Always empty. `agentUserId` says who has invited the shopper. */
  inviteUserId: Id
  /** Description of the phone as JSON text, made by `deviceInfoText`. */
  deviceInfo: string
  merchantId: Id
  storeId: Id
  /** Id of the member who has invited the shopper. A shopper who registers becomes this member's customer. */
  agentUserId: Id
}

/** Response to every login, every registration and every binding of a mobile number. */
export interface LoginResult {
  /** Token of the login. Empty if `needBind` is true. */
  ut: string
  /** Whether this login has created a new member. */
  isNew?: boolean
  /**
   * Whether a mobile number must be bound before the login is complete, since the other app's account belongs to no
   * member, or to a member without a number. The service must not create a member before that, since the shopper may be
   * logged in already, and only want to bind the account.
   */
  needBind?: boolean
  /**
   * Id of a login with another app's account. Required for each such login, even if the member is logged in already,
   * since the later request that binds the account contains this id.
   */
  unionLoginId?: string
  /** Mobile number of the member, unmasked. Verification codes are sent to this number. */
  mobile?: string
}

export const postLogin = (...call: Parameters<typeof postRecord>) => postRecord<LoginResult>(...call).then(requireData)

/**
 * Adds the login data to a request. `deviceInfo` is built anew, since the phone may have moved or changed networks
 * since the app was started.
 */
export const withLoginInfo = <T extends object>(data: T, info: LoginApiInfo) => ({
  ...data,
  ...info,
  deviceInfo: deviceInfoText(),
})

/**
 * Returns the store whose QR code has led the shopper to the app. A new member is registered for this store: its id
 * replaces the `storeId` of `withLoginInfo`, except in requests in which the carrier proves the mobile number.
 */
export const storeForRegistration = (): { storeId?: Id } => {
  const storeId = minCache.get('storeIdForRegister')
  return storeId ? { storeId } : {}
}
