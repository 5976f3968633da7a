import type { RequestOptions } from '@/utils/request/min-request'
import { postWithRetry } from '@/utils/sending'
import type { UserProfile } from './member'

/**
 * Changes the member's profile. Fields that stay the same are sent, too, as `info/get` has returned them. This includes
 * the birthday. A new `headPicUrl` must be the url of an uploaded picture.
 */
export const infoUpdate = (data: Partial<UserProfile>, options?: RequestOptions) =>
  postWithRetry('/crm-web/frontapi/member/info/update', data, options)
