/*
 * Asks the server for one record about the app, sending no parameters.
 */
import { getRecord } from './requests'
import type { AppInfo } from './types'

export const getAppInfo = () => getRecord<AppInfo>('/membra-web/frontapi/common/appinfo/get', {})
