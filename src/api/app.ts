import { minRequest } from '@/utils/request/min-request'
import type { AppInfo } from './types'

export const getAppInfo = () => minRequest.get<AppInfo>('/membra-web/frontapi/common/appinfo/get')
