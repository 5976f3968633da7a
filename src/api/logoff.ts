import { hasLoginExpired } from '@/utils/failures'
import { minRequest, type ServerReply } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { postRecord } from './requests'
import { infoGet } from './member'
import type { CodeOf } from './types'

/** Reasons why a member's account can't be closed yet. */
export const logoffHurdles = {
  /** The member has paid for an order within the last 15 days. */
  tradedLately: 1,
  /** The member has unfinished orders or returns. */
  openOrders: 2,
  /**
   * Other apps' accounts are still bound. The service must count only accounts that `bind/account/list` returns, since
   * the member can't unbind any others.
   */
  boundAccounts: 3,
  moneyLeft: 4,
  /** The member has a paid membership that renews itself. */
  paidMembership: 5,
} as const
/** Checks whether the account can be closed, without changing anything. */
export const logoffAdd = () =>
  postRecord<{ errorCode?: CodeOf<typeof logoffHurdles> }>('/membra-web/frontapi/logoff/apply/add')
/**
 * Code in the list `LOG_OFF_REASON` that lets shoppers type their own reason. Their text is sent in place of the code.
 */
export const logoffReasons = { inWords: '5' } as const
/**
 * Closes the member's account, which also ends the login. `logoffReason` is the code of a reason, or the shopper's own
 * text. `identification` is the proof of an identity check for `codeScene.closeAccount`. The app shows a refusal on a
 * page of its own.
 */
export const logoffUpdate = (data: { logoffReason: string; identification: string }) =>
  sendOnce({
    name: 'logoff',
    send: () => minRequest.post('/membra-web/frontapi/logoff/account/update', data),
    find: () => infoGet({ isAside: true }).then(() => false, trueIfLoginExpired),
  })
function trueIfLoginExpired(error: Partial<ServerReply>) {
  if (hasLoginExpired(error)) return true
  throw error
}
