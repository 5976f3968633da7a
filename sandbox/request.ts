import type { HonoRequest } from 'hono'
import { pictureRootPath } from './pictures/picture-urls'

/** Converts form fields into a record, such as "a=1&a=2&b[c]=3" into { a: ['1', '2'], b: { c: '3' } }. */
function parseFields(fields: Iterable<[string, unknown]>): Record<string, any> {
  // These records have no prototype. A field named `__proto__` thus can't change other objects.
  const newRecord = (): Record<string, any> => Object.create(null)
  const record = newRecord()
  for (const [name, value] of fields) {
    const keys = name.split(/[[\]]+/).filter(Boolean)
    const last = keys.pop() ?? ''
    const target = keys.reduce((inner, key) => (inner[key] ??= newRecord()), record)
    target[last] = last in target ? [target[last], value].flat() : value
  }
  return record
}

export const readQuery = (url: URL) => parseFields(url.searchParams)

export async function readBody(request: HonoRequest, origin: string): Promise<Record<string, any>> {
  const type = request.header('content-type') ?? ''
  if (type.includes('multipart/form-data')) return parseFields(await request.formData())
  const text = removePictureOrigin(await request.text(), origin)
  if (!text) return {}
  return type.includes('x-www-form-urlencoded') ? parseFields(new URLSearchParams(text)) : JSON.parse(text)
}

/**
 * Removes the sandbox's own origin from the URLs of pictures before they are saved, since the sandbox may run at
 * another address tomorrow.
 */
const removePictureOrigin = (text: string, origin: string) => text.replaceAll(origin + pictureRootPath, pictureRootPath)
export const addPictureOrigin = (text: string, origin: string) =>
  text.replace(/(?<![\w:])\/sandbox-img\//g, origin + pictureRootPath)

/**
 * Whether a script or a phone app sent the request. For other requests, except for the chat's page, the login cookie is
 * ignored, since another website may have chosen their URL.
 */
export const isSentByScript = (request: HonoRequest) =>
  [undefined, 'empty', 'websocket'].includes(request.header('sec-fetch-dest'))

export const cookiesOf = (request: HonoRequest) =>
  new Map(
    (request.header('cookie') ?? '')
      .split(';')
      .filter((part) => part.includes('='))
      .map((part) => {
        const index = part.indexOf('=')
        return [part.slice(0, index).trim(), part.slice(index + 1).trim()]
      }),
  )
