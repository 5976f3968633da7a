import { randomBytes } from 'node:crypto'
import { keep, readKept } from './data-folder'
import { pictureRoot } from './pictures/addresses'
import { refuse } from './service'

/** Nothing that a browser would run. */
const types: Record<string, string> = {
  jpg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
}

const inMemory = new Map<string, Uint8Array>()

export async function saveUpload(file: unknown) {
  const ending = file instanceof File && Object.keys(types).find((ending) => types[ending] === file.type)
  if (!ending) throw refuse('仅支持图片和视频文件')
  if (file.size > 50 * 2 ** 20) throw refuse('文件不能超过50MB')
  const name = `${randomBytes(12).toString('hex')}.${ending}`
  const content = new Uint8Array(await file.arrayBuffer())
  inMemory.set(name, content)
  keep(`uploads/${name}`, content)
  return { filePath: `${pictureRoot}upload/${name}`, url: `${pictureRoot}upload/${name}` }
}

export function saveDataUrl(text: unknown) {
  const [, type, base64] = /^data:([\w/]+);base64,(.+)$/.exec(String(text)) ?? []
  return saveUpload(type && new File([Buffer.from(base64, 'base64')], 'upload', { type }))
}

export function readUpload(name: string) {
  const type = types[name.split('.').pop()!]
  const content = /^[0-9a-f]+\.\w+$/.test(name) ? (inMemory.get(name) ?? readKept(`uploads/${name}`)) : undefined
  return type && content ? { type, content } : undefined
}

/** Whether a file was stored here, and nowhere else. */
export const isUpload = (address: string, origin: string) =>
  /^\/sandbox-img\/upload\/[0-9a-f]+\.\w+$/.test(address.replace(origin, ''))
