import { postRecord } from './ask'

/** Where the files go that shoppers pick, each as the `file` of a multipart form with `UploadFields`. */
export const uploadPaths = {
  /** From most forms. */
  forms: '/social-web/frontapi/common/file/add',
  /** To search by a picture, or to report a live. */
  others: '/api/frontapi/common/file/add',
} as const

export interface UploadFields {
  /** 1: a picture of papers, for the staff and for the member alone. */
  isPrivate?: number
}

/** Both are the file's address: some pages read this one, some that. */
export interface StoredFile {
  url: string
  filePath: string
  /** A film's cover. */
  imageUrl?: string
}

/** Stores a picture that comes as a data URL. */
export const putStringWithForm = (data: { file: string }) =>
  postRecord<Pick<StoredFile, 'url'>>('/api/frontapi/common/file/string/add', data, { contentType: 'fd' })
