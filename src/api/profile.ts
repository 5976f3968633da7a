import { postAgain } from '@/utils/sending'
import type { UserProfile } from './member'

export const infoUpdate = (data: Partial<UserProfile>) => postAgain('/crm-web/frontapi/member/info/update', data)
