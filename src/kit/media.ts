import type { MediaPlugin } from '@capacitor-community/media'
import { Capacitor, registerPlugin } from '@capacitor/core'
import { PhoneError } from './failure'
import { withoutPrivateData } from './photo-metadata'
import { resultUnlessClosed } from './result-unless-closed'
import { openSheet } from './sheet'

export interface PickedFile {
  /** Local address of the file. It works as the `src` of a picture or video, and can be passed to `uploadFile`. */
  path: string
  name: string
  type: string
  size: number
  blob: Blob
}

export interface PickedVideo extends PickedFile {
  /** Length of the video in seconds. */
  duration: number
  width: number
  height: number
}

type Source = 'album' | 'camera'
interface PickOptions {
  count?: number
  sourceType?: Source[]
}
export type PictureSize = 'original' | 'compressed'

/**
 * Lets the shopper pick or take pictures. Resolves with an empty list if they pick none, and with more than `count`
 * pictures if they pick too many. Some files have the name of a picture without being one, so check them by
 * `isPicture`.
 */
export async function chooseImage({
  sizeType = ['original'],
  ...options
}: PickOptions & { sizeType?: PictureSize[] } = {}): Promise<PickedFile[]> {
  const files = await pickFiles('image', options)
  return sizeType.includes('original') ? files : Promise.all(files.map(compressPicture))
}

/** Longest side of a compressed picture in px, which is sharp enough for phones. */
const longestSide = 1920
async function compressPicture(file: PickedFile): Promise<PickedFile> {
  if (/gif|webp/.test(file.type)) return file // a compressed picture would lose its animation
  const image = await loadImage(file.path).catch(() => undefined)
  if (!image) return file
  const { naturalWidth: width, naturalHeight: height } = image
  const scale = Math.min(1, longestSide / Math.max(width, height))
  const path = await drawNewPicture(image, { x: 0, y: 0, width, height }, width * scale, height * scale, 'jpg')
  const blob = await (await fetch(path)).blob()
  return blob.size < file.size ? { ...file, path, blob, size: blob.size } : file
}

/** Lets the shopper pick or record a video. Resolves with `undefined` if they pick none. */
export async function chooseVideo({ sourceType }: Omit<PickOptions, 'count'> = {}): Promise<PickedVideo | undefined> {
  const [file] = await pickFiles('video', { count: 1, sourceType })
  if (!file) return
  const { duration, videoWidth, videoHeight } = await loadVideo(file.path, 'loadedmetadata')
  return { ...file, duration, width: videoWidth, height: videoHeight }
}

/** Whether the browser reports that the shopper has closed the file chooser. Android's web views do so from version 113. */
const reportsClosedChooser = () => !(Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 113)

async function pickFiles(kind: 'image' | 'video', { count = 9, sourceType = ['album', 'camera'] }: PickOptions) {
  const source = await chooseSource(sourceType)
  if (!source) return []
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept: `${kind}/*`, multiple: count > 1, hidden: true })
  if (source === 'camera') input.setAttribute('capture', 'environment')
  document.body.append(input) // iPhones lose the picked file if the input isn't on the page
  const picked = new Promise<File[]>((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  })
  const files = reportsClosedChooser() ? await picked : ((await resultUnlessClosed(picked, true)) ?? [])
  input.remove()
  return Promise.all(files.map(toPickedFile))
}

async function toPickedFile(file: File): Promise<PickedFile> {
  const blob = await withoutPrivateData(file)
  return { path: URL.createObjectURL(blob), name: file.name, type: file.type, size: blob.size, blob }
}

/**
 * Returns whether to open the album or the camera, or `undefined` if the shopper closes the question. If both are
 * allowed, browsers and iPhones open the album, since their file chooser offers the camera, too. If there was no tap
 * just now, the shopper is always asked, since file choosers open only right after a tap.
 */
async function chooseSource(allowed: Source[]): Promise<Source | undefined> {
  const [first = 'album', second] = allowed
  const mustAsk = second && Capacitor.getPlatform() === 'android'
  if (!mustAsk && navigator.userActivation?.isActive !== false) return second ? 'album' : first
  const names: Record<Source, string> = { camera: '拍摄', album: '从相册选择' }
  const choice = await openSheet({ title: '选择来源', choices: allowed.map((source) => names[source]) })
  return allowed.find((source) => names[source] === choice)
}

const waitForEvent = (element: HTMLElement, event: string, errorName: string) =>
  new Promise<void>((resolve, reject) => {
    element.addEventListener(event, () => resolve(), { once: true })
    element.addEventListener('error', () => reject(new PhoneError(`${errorName}:fail`)), { once: true })
  })

async function loadImage(src: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.crossOrigin = 'anonymous'
  image.src = src
  await waitForEvent(image, 'load', 'getImageInfo')
  return image
}

/**
 * Loads a video until its size or its first frame is available. An iPhone loads no frame of a video that isn't playing,
 * unless `load()` is called.
 */
async function loadVideo(src: string, until: 'loadedmetadata' | 'loadeddata'): Promise<HTMLVideoElement> {
  const video = document.createElement('video')
  Object.assign(video, { crossOrigin: 'anonymous', muted: true, playsInline: true, preload: 'auto', src })
  const loaded = waitForEvent(video, until, 'getVideoInfo')
  video.load()
  await loaded
  return video
}

export async function getImageInfo(src: string): Promise<{ path: string; width: number; height: number }> {
  const { naturalWidth, naturalHeight } = await loadImage(src)
  return { path: src, width: naturalWidth, height: naturalHeight }
}

/** Whether the phone can show this file as a picture. */
export const isPicture = (src: string): Promise<boolean> =>
  loadImage(src).then(
    () => true,
    () => false,
  )

interface Area {
  x: number
  y: number
  width: number
  height: number
}

/** Cuts out a part of a picture and scales it. Returns the new picture's local address. */
export async function cropImage(
  src: string,
  area: Area,
  { width, height, fileType = 'png' }: { width: number; height: number; fileType?: 'png' | 'jpg' },
): Promise<string> {
  return drawNewPicture(await loadImage(src), area, width, height, fileType)
}

/** Returns the first frame of a video, as the local address of a picture. */
export async function getVideoFrame(src: string): Promise<string> {
  const video = await loadVideo(src, 'loadeddata')
  const { videoWidth: width, videoHeight: height } = video
  return drawNewPicture(video, { x: 0, y: 0, width, height }, width, height, 'jpg')
}

function drawNewPicture(source: CanvasImageSource, area: Area, width: number, height: number, fileType: 'png' | 'jpg') {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  const context = canvas.getContext('2d')!
  if (fileType === 'jpg') {
    context.fillStyle = 'white' // JPEG would make transparent parts black
    context.fillRect(0, 0, width, height)
  }
  context.drawImage(source, area.x, area.y, area.width, area.height, 0, 0, width, height)
  return new Promise<string>((resolve, reject) =>
    canvas.toBlob(
      (blob) => (blob ? resolve(URL.createObjectURL(blob)) : reject(new PhoneError('draw:fail'))),
      fileType === 'jpg' ? 'image/jpeg' : 'image/png',
      0.9,
    ),
  )
}

/** Returns the file at a local address as "data:image/png;base64,…". */
export async function readDataUrl(path: string): Promise<string> {
  const blob = await (await fetch(path)).blob()
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(reader.result as string))
    reader.addEventListener('error', () => reject(new PhoneError('readFile:fail', 0, { cause: reader.error })))
    reader.readAsDataURL(blob)
  })
}

const Media = registerPlugin<MediaPlugin>('Media')

/** Saves a picture to the phone's album. Browsers save it among their downloads. */
export async function saveImageToAlbum(path: string): Promise<void> {
  const picture = await readDataUrl(path)
  if (Capacitor.isNativePlatform()) {
    await Media.savePhoto({ path: picture, albumIdentifier: await appAlbumId() })
    return
  }
  const link = document.createElement('a')
  Object.assign(link, { href: picture, download: `lumeno-${Date.now()}.${/\/(\w+)/.exec(picture)?.[1] ?? 'png'}` })
  link.click()
}

/**
 * Returns the id of the app's own album, which is created if missing. Android can save pictures only into such an
 * album. iPhones need none, so the result is `undefined` there.
 */
async function appAlbumId(): Promise<string | undefined> {
  if (Capacitor.getPlatform() !== 'android') return
  const findAlbumId = async () => (await Media.getAlbums()).albums.find(({ name }) => name === 'Lumeno')?.identifier
  const existing = await findAlbumId()
  if (existing) return existing
  await Media.createAlbum({ name: 'Lumeno' })
  return findAlbumId()
}
