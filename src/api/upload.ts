import type { RequestOptions } from '@/utils/request/min-request'
import { postRecord } from './requests'

/**
 * Urls for uploads by shoppers. Each file is sent as the field `file` of a multipart form, together with
 * `UploadFields`.
 */
export const uploadPaths = {
  /** Url for uploads from most forms. */
  forms: '/social-web/frontapi/common/file/add',
  /** Url for uploads to search by a picture, or to report a live stream. */
  others: '/api/frontapi/common/file/add',
} as const

export interface UploadFields {
  /** 1 if the picture shows documents, which only the staff and the member may see. */
  isPrivate?: number
}

/**
 * An uploaded file. `url` and `filePath` must both contain its url, since some pages read the one and some the other.
 */
export interface StoredFile {
  url: string
  filePath: string
  /** Cover picture of a video. */
  imageUrl?: string
}

/** Stores a picture that is sent as a data URL. */
export const putStringWithForm = (data: { file: string }, options?: RequestOptions) =>
  postRecord<Pick<StoredFile, 'url'>>('/api/frontapi/common/file/string/add', data, { ...options, contentType: 'fd' })
