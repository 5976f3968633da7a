import { expect, test, vi } from 'vitest'
import { uploadFile } from '@/kit/upload'
import { minCache } from '@/utils/min-cache'
import { handleFileUpload } from './picture-search'

vi.mock('@/kit/upload', () => ({ uploadFile: vi.fn() }))

test('an upload carries the login, and only a stored file counts', async () => {
  const done = vi.fn()
  minCache.set('ut', 'token')
  vi.mocked(uploadFile).mockResolvedValueOnce({ data: '{"code":"1"}', statusCode: 200 })
  await handleFileUpload('blob:shoes', done)
  vi.mocked(uploadFile).mockResolvedValueOnce({ data: '{"code":"0","data":{"filePath":"/a.png"}}', statusCode: 200 })
  await handleFileUpload('blob:shoes', done)
  expect(uploadFile).toHaveBeenLastCalledWith(expect.objectContaining({ header: { cookie: 'ut=token' } }))
  expect(done.mock.calls).toEqual([[{ filePath: '/a.png' }]])
})
