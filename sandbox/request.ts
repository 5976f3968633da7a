import type { HonoRequest } from 'hono'
import { pictureRoot } from './pictures/addresses'

/** "a=1&a=2&b[c]=3" gives { a: ['1', '2'], b: { c: '3' } }. */
function readFields(fields: Iterable<[string, unknown]>): Record<string, any> {
  // Without a prototype, no field name reaches anything but these fields.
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

export const readQuery = (url: URL) => readFields(url.searchParams)

export async function readBody(request: HonoRequest, origin: string): Promise<Record<string, any>> {
  const type = request.header('content-type') ?? ''
  if (type.includes('multipart/form-data')) return readFields(await request.formData())
  const text = withoutOrigin(await request.text(), origin)
  if (!text) return {}
  return type.includes('x-www-form-urlencoded') ? readFields(new URLSearchParams(text)) : JSON.parse(text)
}

/** Pictures have no host in the world's data: the sandbox may answer under another address tomorrow. */
const withoutOrigin = (text: string, origin: string) => text.replaceAll(origin + pictureRoot, pictureRoot)
export const withOrigin = (text: string, origin: string) =>
  text.replace(/(?<![\w:])\/sandbox-img\//g, origin + pictureRoot)

/**
 * Pictures, frames and pages bring the cookies along, too, whoever has chosen their address: only what the app itself asks
 * acts for a member. Phones ask past their web view, and name nothing.
 */
export const isAskedByApp = (request: HonoRequest) =>
  [undefined, 'empty', 'websocket'].includes(request.header('sec-fetch-dest'))

export const cookiesOf = (request: HonoRequest) =>
  new Map(
    (request.header('cookie') ?? '')
      .split(';')
      .filter((part) => part.includes('='))
      .map((part) => {
        const at = part.indexOf('=')
        return [part.slice(0, at).trim(), part.slice(at + 1).trim()]
      }),
  )
