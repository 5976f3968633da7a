import { hasLoginEnded } from '@/utils/failures'
import { minRequest, type ServerReply } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { postRecord } from './ask'
import { infoGet } from './member'
import type { CodeOf } from './types'

/** What keeps an account open. */
export const logoffHurdles = {
  /** Within 15 days. */
  tradedLately: 1,
  /** Or returns. */
  openOrders: 2,
  /** Of those in `bind/account/list`: others the member couldn't unbind. */
  boundAccounts: 3,
  moneyLeft: 4,
  /** It renews itself. */
  paidMembership: 5,
} as const
/** Asks whether the account can be closed, and changes nothing. */
export const logoffAdd = () =>
  postRecord<{ errorCode?: CodeOf<typeof logoffHurdles> }>('/membra-web/frontapi/logoff/apply/add')
/** One of the reasons of `config/list`: the shopper's own words are sent in place of its code. */
export const logoffReasons = { inWords: '5' } as const
/**
 * Takes the code of a reason, or the shopper's own words, and the proof of an identity check for
 * `codeScene.closeAccount`. A refusal has a page of its own. The login ends with the account.
 */
export const logoffUpdate = (data: { logoffReason: string; identification: string }) =>
  sendOnce({
    name: 'logoff',
    send: () => minRequest.post('/membra-web/frontapi/logoff/account/update', data),
    find: () => infoGet({ isAside: true }).then(() => false, hasEnded),
  })
function hasEnded(error: Partial<ServerReply>) {
  if (hasLoginEnded(error)) return true
  throw error
}
