import { Capacitor, CapacitorHttp } from '@capacitor/core'
import { saveIphoneLoginCookie, writeBrowserCookies } from './cookies'
import { PhoneError } from './failure'
import { readDataUrl } from './media'
import { randomId } from './random-id'

export interface Upload {
  url: string
  /** Local address of a picked or drawn file. */
  file: string
  /** Name of the form's field that contains the file. */
  name: string
  formData?: Record<string, string | number>
  header?: Record<string, string>
  /** Called with the progress in percent. In the phone app, only called once, with 100. */
  onProgress?: (progress: number) => void
}

interface UploadResponse {
  data: string
  statusCode: number
}

/** Time in ms after which an upload without progress is given up. */
const longestStall = 60_000

/** Uploads a file and resolves with the response, whatever its status code. Rejects if there is no response. */
export function uploadFile(upload: Upload): Promise<UploadResponse> {
  const header = { 'Idempotency-Key': randomId(), ...upload.header }
  return (Capacitor.isNativePlatform() ? uploadFromPhone : uploadFromBrowser)({ ...upload, header })
}

const fileNameFor = (type: string) =>
  `file.${type.split('/')[1]?.replace('jpeg', 'jpg').replace('quicktime', 'mov') || 'bin'}`

async function uploadFromBrowser({ url, file, name, formData = {}, header = {}, onProgress }: Upload) {
  const { cookie, ...headers } = header
  if (cookie) writeBrowserCookies(url, cookie)
  const blob = await (await fetch(file)).blob()
  const form = new FormData()
  for (const [field, value] of Object.entries(formData)) form.append(field, String(value))
  form.append(name, blob, fileNameFor(blob.type))
  return new Promise<UploadResponse>((resolve, reject) => {
    const request = new XMLHttpRequest() // `fetch` reports no progress
    request.open('POST', url)
    for (const [field, value] of Object.entries(headers)) request.setRequestHeader(field, value)
    let limit: ReturnType<typeof setTimeout>
    const restartTimer = () => {
      clearTimeout(limit)
      limit = setTimeout(() => request.abort(), longestStall)
    }
    request.upload.addEventListener('progress', ({ loaded, total }) => {
      restartTimer()
      onProgress?.(Math.round((loaded / total) * 100))
    })
    request.addEventListener('loadend', () => clearTimeout(limit))
    request.addEventListener('load', () => resolve({ data: request.responseText, statusCode: request.status }))
    for (const end of ['error', 'abort']) request.addEventListener(end, () => reject(new PhoneError('uploadFile:fail')))
    request.send(form)
    restartTimer()
  })
}

/**
 * Uploads a file by the phone itself. The phone adds the login. Unlike a web page, the phone doesn't need the other
 * server's permission (CORS).
 */
async function uploadFromPhone({ url, file, name, formData = {}, header = {}, onProgress }: Upload) {
  saveIphoneLoginCookie(url, header.cookie)
  const [head = '', value] = (await readDataUrl(file)).split(',')
  const contentType = /data:([^;]*)/.exec(head)?.[1] || 'application/octet-stream'
  const fields = Object.entries(formData).map(([key, text]) => ({ key, value: String(text), type: 'string' }))
  const boundary = `----lumeno${Date.now()}`
  try {
    const { data, status } = await CapacitorHttp.request({
      url,
      method: 'POST',
      headers: { ...header, 'Content-Type': `multipart/form-data; boundary=${boundary}` },
      dataType: 'formData',
      data: [...fields, { key: name, value, type: 'base64File', contentType, fileName: fileNameFor(contentType) }],
      responseType: 'text',
      connectTimeout: longestStall,
      readTimeout: longestStall,
    })
    onProgress?.(100)
    return { data: typeof data === 'string' ? data : JSON.stringify(data), statusCode: status }
  } catch (cause) {
    throw new PhoneError('uploadFile:fail', 0, { cause })
  }
}

/** Downloads a file and returns its local address. */
export async function downloadFile(url: string): Promise<string> {
  try {
    const response = await fetch(Capacitor.isNativePlatform() ? await downloadByPhone(url) : url)
    if (response.ok) return URL.createObjectURL(await response.blob())
  } catch (cause) {
    throw new PhoneError('downloadFile:fail', 0, { cause })
  }
  throw new PhoneError('downloadFile:fail')
}

/**
 * Downloads a file by the phone itself, and returns it as "data:…". Most picture servers don't let other websites read
 * their files (CORS), but phones aren't restricted.
 */
async function downloadByPhone(url: string): Promise<string> {
  if (!/^https?:/.test(url)) return url
  const { data, headers, status } = await CapacitorHttp.get({ url, responseType: 'blob' })
  if (status >= 400) throw new PhoneError(`downloadFile:fail ${status}`)
  const type = Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-type')?.[1] ?? ''
  return `data:${type};base64,${data}`
}
