import { postAgain } from '@/utils/sending'
import type { UserProfile } from './member'

/**
 * With each change the rest of the profile comes along as `info/get` told it, the birthday, too. A new `headPicUrl` has to be
 * an upload.
 */
export const infoUpdate = (data: Partial<UserProfile>) => postAgain('/crm-web/frontapi/member/info/update', data)
