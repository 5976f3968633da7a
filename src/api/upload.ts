import { postRecord } from './ask'

/** Takes a picture as a data URL and answers its public address. */
export const putStringWithForm = (data: { file: string }) =>
  postRecord<{ url?: string }>('/api/frontapi/common/file/string/add', data, { contentType: 'fd' })
