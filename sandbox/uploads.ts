import { createHmac, randomBytes } from 'node:crypto'
import { saveToDataFolder, readFromDataFolder } from './data-folder'
import { pictureRootPath } from './pictures/picture-urls'
import { loadSharp } from './pictures/paint'
import { refuse } from './service'
import { minute } from './world/tools/clock'

/** Accepted file endings with their media types. Formats that can contain scripts, such as SVG, are left out. */
const mediaTypes: Record<string, string> = {
  jpg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
}

const inMemory = new Map<string, Uint8Array>()

/**
 * Returns the part of a file name that holds the picture's size, such as "_800x600". Lists read the size there, so that
 * they can leave the right space before the picture has loaded.
 */
async function sizeSuffixOf(content: Uint8Array) {
  const sharp = await loadSharp()
  const size = await sharp?.(Buffer.from(content))
    .metadata()
    .catch(() => undefined)
  if (!size) return ''
  const isTurned = (size.orientation ?? 1) > 4
  return isTurned ? `_${size.height}x${size.width}` : `_${size.width}x${size.height}`
}

async function saveUnderNewName(file: unknown, owner = '') {
  const ending = file instanceof File && Object.keys(mediaTypes).find((ending) => mediaTypes[ending] === file.type)
  if (!ending) throw refuse('仅支持图片和视频文件')
  if (file.size > 50 * 2 ** 20) throw refuse('文件不能超过50MB')
  const content = new Uint8Array(await file.arrayBuffer())
  const size = owner ? '' : await sizeSuffixOf(content)
  const name = `${owner}${randomBytes(12).toString('hex')}${size}.${ending}`
  inMemory.set(name, content)
  saveToDataFolder(`uploads/${name}`, content)
  return name
}

export async function saveUpload(file: unknown) {
  const url = `${pictureRootPath}upload/${await saveUnderNewName(file)}`
  return { filePath: url, url }
}

export function saveDataUrl(text: unknown) {
  const [, type, base64] = /^data:([\w/]+);base64,(.+)$/.exec(String(text)) ?? []
  return saveUpload(type && new File([Buffer.from(base64, 'base64')], 'upload', { type }))
}

function readStoredFile(name: string) {
  const type = mediaTypes[name.split('.').pop()!]
  const content = inMemory.get(name) ?? readFromDataFolder(`uploads/${name}`)
  return type && content ? { type, content } : undefined
}

export const readUpload = (name: string) =>
  /^[0-9a-f]+(_\d+x\d+)?\.\w+$/.test(name) ? readStoredFile(name) : undefined

/**
 * Name of a private file, such as a photo of an identity card: the owner's id, "-" and a random part. Browsers can open
 * such a file only through a link that expires.
 */
const privateName = /^(\d+)-[0-9a-f]+\.\w+$/
const secret = randomBytes(32)
const signatureOf = (name: string, until: unknown) =>
  createHmac('sha256', secret).update(`${name} ${until}`).digest('hex')

/**
 * Returns a link to a private file. The link expires after 30 minutes. URLs of public pictures are returned unchanged.
 */
export function linkToFile(name: string) {
  if (!privateName.test(name)) return name
  const until = Date.now() + 30 * minute
  return `${pictureRootPath}private/${name}?until=${until}&sign=${signatureOf(name, until)}`
}

export async function savePrivateUpload(file: unknown, owner: number) {
  const url = linkToFile(await saveUnderNewName(file, `${owner}-`))
  return { filePath: url, url }
}

/**
 * Returns the name of the private file behind a link, or `undefined` if `owner` hasn't uploaded it. Expired links are
 * accepted, too.
 */
export function ownFileName(link: unknown, owner: number) {
  const [, name = ''] = /\/private\/([^?]+)/.exec(String(link)) ?? []
  return privateName.exec(name)?.[1] === String(owner) ? name : undefined
}

export const readPrivateFile = (name: string) => (privateName.test(name) ? readStoredFile(name) : undefined)

export const readPrivateFileByLink = (name: string, { until, sign }: Record<string, string>) =>
  Number(until) > Date.now() && sign === signatureOf(name, until) ? readPrivateFile(name) : undefined

/** Whether the URL has the form of a public upload to this sandbox. The function doesn't check that the file exists. */
export const isPublicUpload = (url: string, origin: string) =>
  /^\/sandbox-img\/upload\/[0-9a-f]+(_\d+x\d+)?\.\w+$/.test(url.replace(origin, ''))
