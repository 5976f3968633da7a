import { keepLogin } from './cookies'
import { Capacitor } from './shell'

interface PhoneRequest {
  url: string
  method?: string
  /** `cookie` carries the login. */
  header?: Record<string, string>
  data?: string
  timeout?: number
}

export interface PhoneReply {
  /** What calls itself JSON has been read already. */
  data: unknown
  status: number
  headers: Record<string, string>
}

/** Not by the web view, which would refuse another host's answers and hide their cookies. */
export async function requestFromPhone({ url, method = 'GET', header = {}, data, timeout = 60_000 }: PhoneRequest) {
  keepLogin(url, header.cookie)
  return Capacitor.nativePromise<PhoneReply>('CapacitorHttp', 'request', {
    url,
    method,
    headers: header,
    data,
    connectTimeout: timeout,
    readTimeout: timeout,
    responseType: 'text',
  })
}
