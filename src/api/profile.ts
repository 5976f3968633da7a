import { readDataUrl } from '@/kit/media'
import type { RequestOptions } from '@/utils/request/min-request'
import { postWithRetry } from '@/utils/sending'
import type { UserProfile } from './member'
import { putStringWithForm } from './upload'

/**
 * Changes the member's profile. Fields that stay the same are sent, too, as `info/get` has returned them. This includes
 * the birthday. A new `headPicUrl` must be the url of an uploaded picture.
 */
export const infoUpdate = (data: Partial<UserProfile>, options?: RequestOptions) =>
  postWithRetry('/crm-web/frontapi/member/info/update', data, options)

/** Uploads the picture at a local address, and returns its url on the server. */
export async function uploadAvatar(path: string, options?: RequestOptions): Promise<string> {
  const { data } = await putStringWithForm({ file: await readDataUrl(path) }, options)
  if (!data?.url) throw new Error('the avatar is stored nowhere')
  return data.url
}
