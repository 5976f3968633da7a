import { hasLoginEnded } from '@/utils/failures'
import { minRequest, type ServerReply } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { sendOnce } from '@/utils/sending'
import { postRecord } from './ask'
import { infoGet } from './member'

/** `errorCode` 1 to 5 names the condition that the account doesn't meet. */
export const logoffAdd = () => postRecord<{ errorCode?: number }>('/membra-web/frontapi/logoff/apply/add')
/** One of the reasons of `config/list`: the shopper's own words are sent in place of its code. */
export const logoffReasons = { inWords: '5' } as const
/**
 * Takes the code of a reason, or the shopper's own words, and the proof of an identity check for
 * `codeScene.closeAccount`. A refusal has a page of its own. The login ends with the account.
 */
export const logoffUpdate = (data: { logoffReason: string; identification: string }) =>
  sendOnce({
    name: 'logoff',
    send: () => minRequest.post('/membra-web/frontapi/logoff/account/update', data, quietly),
    find: () => infoGet({ isAside: true }).then(() => false, hasEnded),
  })
function hasEnded(error: Partial<ServerReply>) {
  if (hasLoginEnded(error)) return true
  throw error
}
