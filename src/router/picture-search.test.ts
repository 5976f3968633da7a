/*
 * Runs four uploads in turn through the handler, with the network replaced by a mock, and checks
 * the toast after each failure and the single call of `done` after the success.
 */
import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { feedback } from '@/kit/feedback'
import { uploadFile } from '@/kit/upload'
import { minCache } from '@/utils/min-cache'
import { handleFileUpload } from './picture-search'

vi.mock('@/kit/upload', () => ({ uploadFile: vi.fn() }))

test('a picture search continues only if the upload returns a file path, and otherwise shows an error', async () => {
  const done = vi.fn()
  minCache.set('ut', 'token')
  vi.mocked(uploadFile).mockRejectedValueOnce(new PhoneError('uploadFile:fail'))
  await handleFileUpload('blob:shoes', done)
  expect(feedback.toast?.title).toContain('网络不给力')
  vi.mocked(uploadFile).mockResolvedValueOnce({ data: '{"code":"1","message":"图片太大"}', statusCode: 200 })
  await handleFileUpload('blob:shoes', done)
  expect(feedback.toast?.title).toBe('图片太大')
  // The code means success but the file path is missing, so the server's text isn't shown and the
  // general failure text takes its place.
  vi.mocked(uploadFile).mockResolvedValueOnce({ data: '{"code":"0","message":"成功"}', statusCode: 200 })
  await handleFileUpload('blob:shoes', done)
  expect(feedback.toast?.title).toBe('图片上传失败，请稍后再试')
  vi.mocked(uploadFile).mockResolvedValueOnce({ data: '{"code":0,"data":{"filePath":"/a.png"}}', statusCode: 200 })
  await handleFileUpload('blob:shoes', done)
  expect(uploadFile).toHaveBeenLastCalledWith(expect.objectContaining({ header: { cookie: 'ut=token' } }))
  // One call after four uploads shows that the three failures never reached the callback.
  expect(done.mock.calls).toEqual([[{ filePath: '/a.png' }]])
})
