/** A picture or a video, as pages and services write it. */
export interface MediaRecord {
  src?: string
  url?: string
  /** "video" or 2 for a video. */
  type?: string | number
  /** A video's cover. */
  poster?: string | null
  imageUrl?: string | null
}

export interface Media {
  src: string
  isVideo: boolean
  poster: string
}

export function toMedia(record: string | MediaRecord): Media {
  const { src, url, type, poster, imageUrl } = typeof record === 'string' ? { src: record } : record
  return {
    src: src || url || '',
    isVideo: type === 'video' || String(type) === '2',
    poster: poster || imageUrl || '',
  }
}

/**
 * Without a cover a video shows its first frame, but an iPhone draws none unless it is sent to a moment. One that was
 * sent to a moment never shows its cover.
 */
export function videoAddress(src: string, { start = 0, hasCover = false } = {}) {
  const moment = start || (hasCover ? 0 : 0.001)
  return src && moment ? `${src}#t=${moment}` : src || undefined
}
