import { onScopeDispose, type Ref } from 'vue'
import { showToast } from '@/kit/feedback'
import { uploadFile } from '@/kit/upload'
import { useHasLeft, useLoadingMask } from '@/hooks'
import { hasLoginExpired } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { parseRecord } from '@/utils/request/json-text'
import { isSuccess, throwExpiredLogin, loginHeader } from '@/utils/request/min-request'

export interface UploadItem {
  /** Local URL of a picked file, or the URL that the page has given. */
  url: string
  /** "video" for a video. Anything else is a picture. */
  type?: string | number
  /** Progress of the upload in percent. 100 means that the file is stored. */
  progress: number
  /** Whether the last upload has failed. */
  error: boolean
  /** URL of a video's cover. */
  imageUrl?: string
  file: { name: string; path: string; size?: number }
  /** Response of the upload service. Its `data` is a `StoredFile`. */
  response?: any
}

interface Service {
  url: string
  /** Name of the form field that contains the file. */
  name: string
  formData: Record<string, string | number>
  header: Record<string, string>
  /** Whether the service responds with JSON that contains the file's URL. */
  toJson: boolean
}

/** Settings and callbacks of an upload queue. `index` is that of the file in the list. */
interface Queue {
  isDisabled: () => boolean
  mayUpload: (index: number) => Promise<boolean>
  serviceFor: (item: UploadItem) => Service
  onProgress: (progress: number, index: number) => void
  onStored: (response: any, index: number) => void
  onFailed: (error: unknown, index: number) => void
  /** Called when no file is left to be uploaded, and none has failed. */
  onDone: () => void
}

export const isStored = (item: UploadItem) => item.progress === 100
const storedUrlOf = (response: any): string | undefined => response?.data?.url || response?.data?.filePath
export const itemUrlOf = ({ response, url }: UploadItem) => storedUrlOf(response) || url

/** Uploads the files of a list one after the other. */
export function useUploadQueue(list: Ref<UploadItem[]>, queue: Queue) {
  let running: Promise<void> | undefined
  const runWithLoadingMask = useLoadingMask()
  const hasLeft = useHasLeft()
  onScopeDispose(() => (list.value = [])) // cancels the waiting uploads when the shopper leaves
  /** Files that `mayUpload` has excluded from the upload. */
  let leftOut = new Set<UploadItem>()

  async function upload(message = '请稍等,上传中') {
    if (queue.isDisabled()) return
    running ??= runWithLoadingMask(message, uploadWaitingFiles).finally(() => (running = undefined))
    await running
  }

  /**
   * Uploads all waiting files. If a file fails, the others wait until the shopper retries or removes it, or adds
   * another file.
   */
  async function uploadWaitingFiles() {
    leftOut = new Set()
    const isWaiting = (item: UploadItem) => !isStored(item) && !item.error && !leftOut.has(item)
    for (let item; (item = list.value.find(isWaiting));) {
      if (!(await queue.mayUpload(list.value.indexOf(item)))) leftOut.add(item)
      else if (!(await uploadItem(item))) return
    }
    if (!list.value.some(({ error }) => error)) queue.onDone()
  }

  /**
   * Uploads a file and returns whether the next one may follow. If the file was removed from the list meanwhile, the
   * result is ignored.
   */
  async function uploadItem(item: UploadItem): Promise<boolean> {
    const service = queue.serviceFor(item)
    if (!service.url) {
      showToast({ title: '请配置上传地址' })
      return false
    }
    const currentIndex = () => list.value.indexOf(item)
    Object.assign(item, { progress: 0, response: undefined })
    try {
      const response = await sendFile(item.url, service, (progress) => {
        if (!progress || currentIndex() < 0) return
        item.progress = Math.min(progress, 99) // 100 only after the service's response
        queue.onProgress(progress, currentIndex())
      })
      if (currentIndex() < 0) return true
      Object.assign(item, { progress: 100, response, imageUrl: response?.data?.imageUrl ?? item.imageUrl })
      queue.onStored(response, currentIndex())
      return true
    } catch (error) {
      if (currentIndex() < 0) return true
      Object.assign(item, { progress: 0, error: true })
      queue.onFailed(error, currentIndex())
      return false
    }
  }

  function retry(index: number) {
    list.value[index].error = false
    return upload('重新上传')
  }
  function uploadAll() {
    for (const item of list.value) item.error = false
    return upload()
  }

  /**
   * Uploads the remaining files, so that a form can be sent. Returns whether all files are stored and the shopper is
   * still on the page. Files that `mayUpload` has excluded don't count.
   */
  async function uploadRemaining(): Promise<boolean> {
    await running
    const areAllUploaded = () => list.value.every((item) => isStored(item) || leftOut.has(item))
    if (!areAllUploaded() && !hasLeft()) await uploadAll()
    return areAllUploaded() && !hasLeft()
  }

  return { isRunning: () => !!running, upload, uploadAll, retry, uploadRemaining }
}

/**
 * Uploads a file and returns the service's response. Throws the response if the service refuses the file, or an empty
 * object if the file's URL is missing.
 */
async function sendFile(
  file: string,
  { url, name, formData, header, toJson }: Service,
  onProgress: (progress: number) => void,
) {
  const login = minCache.get('ut')
  const headers = { ...header, ...loginHeader(url) }
  const { data, statusCode } = await uploadFile({ url, file, name, formData, header: headers, onProgress })
  const response = (toJson && parseRecord<any>(data)) || data
  if (hasLoginExpired(response)) await throwExpiredLogin(response, login)
  if (![200, 201, 204].includes(statusCode) || !isSuccess(response?.code ?? 0)) throw response
  if (toJson && !storedUrlOf(response)) throw {}
  return response
}
