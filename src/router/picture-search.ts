/*
 * Turns a picture into a product search: the picture is chosen, checked and uploaded, and the path
 * under which the server stored it goes through a callback to the result page. The media and
 * upload modules load only when they are needed.
 */
import { uploadPaths, type StoredFile } from '@/api/upload'
import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { showTapError } from '@/utils/failed-tap'
import { hasLoginExpired, refusalTextOf } from '@/utils/failures'
import { joinUrl } from '@/utils/join-url'
import { minCache } from '@/utils/min-cache'
import { parseRecord } from '@/utils/request/json-text'
import { isSuccess, throwExpiredLogin, loginHeader, type ServerReply } from '@/utils/request/min-request'
import { apiBaseUrl } from '@/utils/settings'
import { navTo } from './nav-helper'

/** Lets the shopper pick or take a picture, and searches for products that look like it. */
export async function navToPhotograph(pageType?: string | number): Promise<void> {
  const { chooseImage, isPicture } = await import('@/kit/media')
  const [picture] = await chooseImage({ count: 1, sizeType: ['compressed'] })
  if (!picture) return
  if (!(await isPicture(picture.path))) return showToast({ title: '图片无法使用，请换一张' })
  // Remembers the page on top before the upload. If the shopper has gone elsewhere by the end, the
  // results don't open.
  const page = router.pages.at(-1)
  await handleFileUpload(picture.path, ({ filePath }) => {
    if (page === router.pages.at(-1)) void navTo('/pages/search/img-result', { filePath, pageType })
  })
}

/**
 * Calls `done` only for a success code with a file path. Other outcomes, including an expired
 * login, which throws inside the `try`, end in the error handling here.
 */
export async function handleFileUpload(path: string, done: (data: StoredFile) => void): Promise<void> {
  showLoading('上传图片中...', true)
  try {
    const { uploadFile } = await import('@/kit/upload')
    const url = joinUrl(apiBaseUrl, uploadPaths.others)
    // Read before the upload, since the stored login may change while the upload runs.
    const login = minCache.get('ut')
    const { data } = await uploadFile({ url, file: path, name: 'file', header: loginHeader(url) })
    const response = parseRecord<ServerReply<StoredFile>>(data)
    if (response && hasLoginExpired(response)) await throwExpiredLogin(response, login)
    const hasSucceeded = isSuccess(response?.code)
    if (hasSucceeded && response?.data?.filePath) return done(response.data)
    showToast({ title: (!hasSucceeded && refusalTextOf(response)) || '图片上传失败，请稍后再试' })
  } catch (error) {
    showTapError(error)
  } finally {
    hideLoading()
  }
}
