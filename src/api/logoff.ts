import { minRequest } from '@/utils/request/min-request'

/** `errorCode` 1 to 5 names the condition that the account doesn't meet. */
export const logoffAdd = () => minRequest.post<{ errorCode?: number } | null>('/membra-web/frontapi/logoff/apply/add')
/**
 * Takes the code of a reason, or the shopper's own words, and the proof of an identity check for scene 3. A refusal has a
 * page of its own.
 */
export const logoffUpdate = (data: { logoffReason: string; identification: string }) =>
  minRequest.post('/membra-web/frontapi/logoff/account/update', data, { hideErrorMessage: true })
