import { onScopeDispose, type Ref } from 'vue'
import { showToast } from '@/kit/feedback'
import { uploadFile } from '@/kit/upload'
import { useHasLeft } from '@/hooks'
import { hasLoginEnded } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { recordIn } from '@/utils/request/json-text'
import { isSuccess, loginHasEnded, loginHeader } from '@/utils/request/min-request'
import { useWaitMask } from './use-wait-mask'

export interface UploadItem {
  /** A picked file's local address, or the address that the page gave. */
  url: string
  /** "video", or anything else for a picture. */
  type?: string | number
  /** 0 to 100; 100 means stored. */
  progress: number
  /** The last upload failed. */
  error: boolean
  /** A video's cover. */
  imageUrl?: string
  file: { name: string; path: string; size?: number }
  /** The service's answer, whose `data` is a `StoredFile`. */
  response?: any
}

interface Service {
  url: string
  /** The file's field in the form, and what goes along with it. */
  name: string
  formData: Record<string, string | number>
  header: Record<string, string>
  /** It answers JSON, with the file's address. */
  toJson: boolean
}

/** `at` is the item's place in the list. */
interface Queue {
  isOff: () => boolean
  isWanted: (at: number) => Promise<boolean>
  serviceFor: (item: UploadItem) => Service
  onProgress: (progress: number, at: number) => void
  onStored: (response: any, at: number) => void
  onFailed: (error: unknown, at: number) => void
  /** Nothing is left to be stored, and nothing has failed. */
  onDone: () => void
}

export const isStored = (item: UploadItem) => item.progress === 100
const storedAt = (response: any): string | undefined => response?.data?.url || response?.data?.filePath
export const addressOf = ({ response, url }: UploadItem) => storedAt(response) || url

/** Stores what the list holds, one after another. */
export function useUploadQueue(list: Ref<UploadItem[]>, queue: Queue) {
  let running: Promise<void> | undefined
  const wait = useWaitMask()
  const hasLeft = useHasLeft()
  onScopeDispose(() => (list.value = [])) // nobody waits for them any more
  /** Files that the page doesn't want to be stored. */
  let leftOut = new Set<UploadItem>()

  async function upload(message = '请稍等,上传中') {
    if (queue.isOff()) return
    running ??= wait(message, storeAll).finally(() => (running = undefined))
    await running
  }

  /** A file that fails holds up those behind it until it is tried again or removed. */
  async function storeAll() {
    leftOut = new Set()
    const isWaiting = (item: UploadItem) => !isStored(item) && !item.error && !leftOut.has(item)
    for (let item; (item = list.value.find(isWaiting));) {
      if (!(await queue.isWanted(list.value.indexOf(item)))) leftOut.add(item)
      else if (!(await store(item))) return
    }
    if (!list.value.some(({ error }) => error)) queue.onDone()
  }

  /** Answers whether the next one may follow. What becomes of a file that was removed meanwhile is nobody's concern. */
  async function store(item: UploadItem): Promise<boolean> {
    const service = queue.serviceFor(item)
    if (!service.url) {
      showToast({ title: '请配置上传地址' })
      return false
    }
    const place = () => list.value.indexOf(item)
    Object.assign(item, { progress: 0, response: undefined })
    try {
      const response = await send(item.url, service, (progress) => {
        if (!progress || place() < 0) return
        item.progress = Math.min(progress, 99) // the service has yet to answer
        queue.onProgress(progress, place())
      })
      if (place() < 0) return true
      Object.assign(item, { progress: 100, response, imageUrl: response?.data?.imageUrl ?? item.imageUrl })
      queue.onStored(response, place())
      return true
    } catch (error) {
      if (place() < 0) return true
      Object.assign(item, { progress: 0, error: true })
      queue.onFailed(error, place())
      return false
    }
  }

  function retry(at: number) {
    list.value[at].error = false
    return upload('重新上传')
  }
  function uploadAll() {
    for (const item of list.value) item.error = false
    return upload()
  }

  /** For a form to wait for: stores what is left, and answers whether all is stored, and the shopper still there. */
  async function allStored(): Promise<boolean> {
    await running
    const isDone = () => list.value.every((item) => isStored(item) || leftOut.has(item))
    if (!isDone() && !hasLeft()) await uploadAll()
    return isDone() && !hasLeft()
  }

  return { isRunning: () => !!running, upload, uploadAll, retry, allStored }
}

/** Fails with the service's answer when that is a refusal, or tells no address. */
async function send(
  file: string,
  { url, name, formData, header, toJson }: Service,
  onProgress: (progress: number) => void,
) {
  const login = minCache.get('ut')
  const headers = { ...header, ...loginHeader(url) }
  const { data, statusCode } = await uploadFile({ url, file, name, formData, header: headers, onProgress })
  const reply = (toJson && recordIn<any>(data)) || data
  if (hasLoginEnded(reply)) await loginHasEnded(reply, login)
  if (![200, 201, 204].includes(statusCode) || !isSuccess(reply?.code ?? 0)) throw reply
  if (toJson && !storedAt(reply)) throw {}
  return reply
}
