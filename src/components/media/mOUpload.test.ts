/*
 * Takes the upload grid from the choice of files to the events, paths and toasts that a form and a
 * shopper get. The choosers, the picture check and the sending of files are mocked, so each test
 * decides what is picked and how the service responds. `mountUpload` supplies the shared steps,
 * and `beforeEach` restores the mocked service, the store and the toast.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { chooseImage, chooseVideo, type PickedFile, type PickedVideo } from '@/kit/media'
import { uploadFile, type Upload } from '@/kit/upload'
import { minCache } from '@/utils/min-cache'
import { onLoginExpired } from '@/utils/request/min-request'
import mOUpload from './mOUpload.vue'
import type { UploadItem } from './upload-queue'

// Vitest moves `vi.mock` above the imports, so the component receives these functions too. The
// tests then give the choosers their results.
vi.mock('@/kit/media', () => ({
  chooseImage: vi.fn(),
  chooseVideo: vi.fn(),
  async isPicture(path: string) {
    // Lets other pending work, such as an update of the props, run before the check answers.
    await flushPromises()
    return !path.includes('broken')
  },
}))
vi.mock('@/kit/upload', () => ({ uploadFile: vi.fn() }))

/**
 * Builds a PNG of 10 bytes. `fields` comes last, so a test can override the type or size.
 */
const pickedFile = (name: string, fields = {}): PickedFile => ({
  path: `blob:${name}`,
  name,
  type: 'image/png',
  size: 10,
  blob: new Blob(),
  ...fields,
})
/** Replaces the upload service. The URL of a stored file contains the file's name. */
const respondWithStoredFile = async ({ file }: Upload) => ({
  statusCode: 200,
  data: JSON.stringify({ code: '200', data: { filePath: `/stored/${file.slice(5)}` } }),
})

beforeEach(() => {
  setActivePinia(createPinia())
  // `mockReset` also drops one-time responses that a test has left unused. It removes the default
  // response as well, which is therefore set again.
  vi.mocked(uploadFile).mockReset().mockImplementation(respondWithStoredFile)
  // The toast is kept outside the components, so it would otherwise last into the next test.
  feedback.toast = undefined
})

/**
 * Mounts the grid and returns helpers around it. `pickFiles` goes through the mocked chooser and
 * waits for the uploads that follow. `lastEvent` returns the array of arguments of the latest
 * event, or undefined if there was none.
 */
function mountUpload(props = {}) {
  const grid = mount(mOUpload, { props, global: { stubs: { MediaThumb: true, mIcon: true } } })
  const pickFiles = async (files: PickedFile[]) => {
    vi.mocked(chooseImage).mockResolvedValueOnce(files)
    await grid.vm.selectFile()
    await flushPromises()
  }
  const lastEvent = (event: string) => grid.emitted(event)?.at(-1)
  const itemUrls = () => (lastEvent('onListChange')![0] as UploadItem[]).map(({ url }) => url)
  return { grid, pickFiles, lastEvent, itemUrls }
}

test('the form receives the paths of all pictures after the last upload', async () => {
  const { pickFiles, lastEvent } = mountUpload()
  await pickFiles([pickedFile('a.png'), pickedFile('b.JPG')])
  // The event after the last upload carries no response of its own, and its index is one past the
  // last file: 2 for two files. The responses are in the items of the list.
  const [response, index, list] = lastEvent('onSuccess') as [unknown, number, UploadItem[]]
  expect([response, index]).toEqual([undefined, 2])
  expect(list.map(({ response, progress }) => [response.data.filePath, progress])).toEqual([
    ['/stored/a.png', 100],
    ['/stored/b.JPG', 100],
  ])
})

// Each row has a title, a response and, if the service gives a reason itself, the expected toast.
// Rows without one fall back to the general message. The success without an address counts as a
// failure, since the form would have no path to send.
test.each([
  ['a refusal', async () => ({ statusCode: 200, data: '{"code":"1","message":"图片违规"}' }), '图片违规'],
  ['an error of the server', async () => ({ statusCode: 500, data: '' })],
  ['a gateway’s page', async () => ({ statusCode: 413, data: '<html>Too large</html>' })],
  ['a success without an address', async () => ({ statusCode: 200, data: '{"code":"0","data":{}}' })],
  ['a broken line', () => Promise.reject(new Error('offline'))],
])('%s stops the upload of the next files until a retry', async (_, uploadResponse, message = '上传失败，请重试') => {
  const { grid, pickFiles, lastEvent } = mountUpload()
  // Only a.png meets this response. The retry and b.png get the default one.
  vi.mocked(uploadFile).mockImplementationOnce(uploadResponse)
  await pickFiles([pickedFile('a.png'), pickedFile('b.png')])
  expect(grid.emitted('onSuccess')).toBeUndefined()
  expect(feedback.toast?.title).toBe(message)

  await grid.get('.upload__retry').trigger('click')
  await flushPromises()
  // One retry is enough for both files: after a.png is stored, the upload goes on with b.png.
  expect((lastEvent('onUploaded')![0] as UploadItem[]).every(({ progress }) => progress === 100)).toBe(true)
})

test('an upload with an expired login leads to the login instead of showing an error', async () => {
  const handleExpiredLogin = vi.fn()
  onLoginExpired(handleExpiredLogin)
  // Stored before the upload, since the handler must receive the login with which the file was
  // sent.
  minCache.set('ut', 'ended')
  // The HTTP status is 200, so only the body tells that the login has expired.
  vi.mocked(uploadFile).mockResolvedValueOnce({ statusCode: 200, data: '{"statusCode":401}' })
  await mountUpload().pickFiles([pickedFile('a.png')])
  expect(handleExpiredLogin).toHaveBeenCalledExactlyOnceWith({ statusCode: 401 }, 'ended')
  expect(feedback.toast).toBeUndefined()
})

test('pictures that are picked together are all added, even if `maxCount` shrinks meanwhile', async () => {
  // Listens to the event `onListChange`, hence the double `On`. It lowers `maxCount` to the
  // current length of the list, for example to 1 when one picture is in it, and the rest of the
  // same choice must still get in.
  const onOnListChange = ({ length }: UploadItem[]) => void grid.setProps({ maxCount: length })
  const { grid, pickFiles, itemUrls } = mountUpload({ maxCount: 3, onOnListChange })
  await pickFiles([pickedFile('a.png'), pickedFile('b.png'), pickedFile('c.png')])
  expect(itemUrls()).toHaveLength(3)
})

// Each row has a title, props, a file and the expected toast. 10485760 bytes are 10 × 1024 × 1024,
// so the second file is one byte too large. The name broken.jpg has an allowed extension, and only
// the mocked `isPicture` refuses it.
test.each([
  ['a format that isn’t allowed', {}, pickedFile('a.bmp'), '不允许选择bmp格式的文件'],
  [
    'a picture that is too large',
    { maxSize: 10485760 },
    pickedFile('a.png', { size: 10485761 }),
    '超出允许的文件大小10M',
  ],
  ['a .jpg file that contains no picture', {}, pickedFile('broken.jpg'), '图片无法使用，请换一张'],
  [
    'one file more than `maxCount`',
    { maxCount: 1, fileList: [{ url: '/a.png' }] },
    pickedFile('b.png'),
    '超出最大允许的文件个数',
  ],
])('refuses a file with the reason in a toast: %s', async (_, props, file, reason) => {
  const { grid, pickFiles } = mountUpload(props)
  await pickFiles([file])
  expect(feedback.toast?.title).toBe(reason)
  expect(uploadFile).not.toHaveBeenCalled()
  // The refused file adds no preview, so only a picture given by `fileList` is left.
  expect(grid.findAll('.upload__preview')).toHaveLength('fileList' in props ? 1 : 0)
})

test("a camera's picture without an extension is known by its type", async () => {
  const { pickFiles, itemUrls } = mountUpload()
  await pickFiles([pickedFile('photo', { type: 'image/jpeg' })])
  expect(itemUrls()).toEqual(['blob:photo'])
})

test('a video goes before the pictures, and can be added to a full number of pictures if it is counted separately', async () => {
  const fileList = Array.from({ length: 9 }, (_, number) => ({ url: `/${number}.png` }))
  // With `showControlTotal` off, nine of nine pictures leave room for a video.
  const { grid, itemUrls } = mountUpload({ maxCount: 9, showControlTotal: false, fileList })
  expect(grid.text()).toBe('选择视频')
  vi.mocked(chooseVideo).mockResolvedValueOnce(pickedFile('v.mp4') as PickedVideo)
  await grid.vm.selectFile('video')
  await flushPromises()
  expect(itemUrls()[0]).toBe('blob:v.mp4')
  // With the video added, neither button is left.
  expect(grid.text()).toBe('')
})

test('a video that is too long is refused', async () => {
  const { grid } = mountUpload({ maxDuration: 15 })
  vi.mocked(chooseVideo).mockResolvedValueOnce({ ...pickedFile('v.mp4'), duration: 16 } as PickedVideo)
  await grid.vm.selectFile('video')
  expect(feedback.toast?.title).toBe('视频不能超过15秒')
  expect(uploadFile).not.toHaveBeenCalled()
})

test('pictures that the form already has are shown once and not uploaded again', async () => {
  const { grid, pickFiles } = mountUpload({ fileList: [{ url: '/a.png' }, { url: '/a.png' }] })
  await pickFiles([pickedFile('b.png')])
  // The form passes its own list again, which lacks b.png. The picked picture must stay, and a.png
  // must not appear twice.
  await grid.setProps({ fileList: [{ url: '/a.png' }] })
  expect(grid.findAll('.upload__preview')).toHaveLength(2)
  expect(uploadFile).toHaveBeenCalledTimes(1)
})

test('the form can keep a file from being removed', async () => {
  const beforeRemove = vi.fn(async () => Promise.reject(new Error('in use')))
  const { grid } = mountUpload({ fileList: [{ url: '/a.png' }], beforeRemove })
  const { useModalStore } = await import('@/store/modules/modal')
  const tapDeleteAndConfirm = async () => {
    await grid.get('.upload__delete').trigger('click')
    // Confirms the deletion through the store that holds the dialog's parameters, as no dialog is
    // mounted here.
    useModalStore().params.confirm()
    await flushPromises()
  }
  await tapDeleteAndConfirm()
  expect(beforeRemove).toHaveBeenCalledOnce()
  expect(grid.emitted('onRemove')).toBeUndefined()

  // The mock is typed as never resolving, hence the cast. This time the promise resolves, which
  // permits the removal.
  beforeRemove.mockResolvedValueOnce(undefined as never)
  await tapDeleteAndConfirm()
  // The fourth argument of the event is the removed item.
  expect(grid.emitted('onRemove')![0][3]).toMatchObject({ url: '/a.png' })
})

test('after a failed picture is removed the others go on', async () => {
  const { grid, pickFiles, lastEvent } = mountUpload({ showDeleteModal: false })
  vi.mocked(uploadFile).mockRejectedValueOnce(new Error('offline'))
  await pickFiles([pickedFile('a.png'), pickedFile('b.png'), pickedFile('c.png')])
  expect(grid.emitted('onSuccess')).toBeUndefined()
  // Removing the failed a.png is enough to start the waiting files again, without a retry.
  await grid.get('.upload__delete').trigger('click')
  await flushPromises()
  expect(lastEvent('update:modelValue')).toEqual([['/stored/b.png', '/stored/c.png']])
})

test('a removed picture never comes back', async () => {
  const { grid, pickFiles, lastEvent } = mountUpload({ showDeleteModal: false, fileList: [{ url: '/a.png' }] })
  await grid.get('.upload__delete').trigger('click')
  // The form still passes the removed a.png, as if it hadn't noticed. Only the new b.png may
  // appear.
  await grid.setProps({ fileList: [{ url: '/a.png' }, { url: '/b.png' }] })
  expect(lastEvent('update:modelValue')).toEqual([['/b.png']])

  let respond!: (response: Awaited<ReturnType<typeof respondWithStoredFile>>) => void
  // Keeps the upload of c.png open until `respond` is called, so that the file can be removed
  // while it is being sent.
  vi.mocked(uploadFile).mockReturnValueOnce(new Promise((resolve) => (respond = resolve)))
  await pickFiles([pickedFile('c.png'), pickedFile('d.png')])
  // The list is b.png, c.png, d.png, so index 1 is the file on its way. Its late response must be
  // ignored, and d.png must still follow.
  grid.vm.remove(1)
  respond(await respondWithStoredFile({ file: 'blob:c.png' } as Upload))
  await flushPromises()
  expect(lastEvent('update:modelValue')).toEqual([['/b.png', '/stored/d.png']])
})

test('returns the paths of pictures and videos separately, and uploadRemaining uploads failed files again', async () => {
  // The two listeners write the emitted paths back into the props, as `v-model` would.
  const { grid, pickFiles } = mountUpload({
    modelValue: ['/a.png'],
    films: ['/b'],
    'onUpdate:modelValue': (modelValue: string[]) => grid.setProps({ modelValue }),
    'onUpdate:films': (films: string[]) => grid.setProps({ films }),
    maxVideoCount: 2,
  })
  // The first failure meets the upload after the choice, the second the first `uploadRemaining`.
  // The second `uploadRemaining` gets the default response and succeeds.
  vi.mocked(uploadFile).mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new Error('offline'))
  await pickFiles([pickedFile('c.png')])
  expect(await grid.vm.uploadRemaining()).toBe(false)
  expect(await grid.vm.uploadRemaining()).toBe(true)
  vi.mocked(chooseVideo).mockResolvedValueOnce(pickedFile('v.mp4') as PickedVideo)
  vi.mocked(uploadFile).mockResolvedValueOnce({ statusCode: 200, data: '{"code":"0","data":{"url":"/v?sign=1"}}' })
  await grid.vm.selectFile('video')
  await flushPromises()
  // A new picture goes to the end, but a new video before the older one. The query of its URL is
  // kept.
  expect(grid.props()).toMatchObject({ modelValue: ['/a.png', '/stored/c.png'], films: ['/v?sign=1', '/b'] })

  await grid.setProps({ modelValue: [], films: [] })
  expect(grid.findAll('.upload__preview')).toHaveLength(0)
})
