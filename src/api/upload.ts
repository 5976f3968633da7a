import { minRequest } from '@/utils/request/min-request'

/** Takes a picture as a data URL and answers its public address. */
export const putStringWithForm = (data: { file: string }) =>
  minRequest.post<{ url?: string }>('/api/frontapi/common/file/string/add', data, { contentType: 'fd' })
