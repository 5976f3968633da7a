/** Picture or video, as pages and services describe it. */
export interface MediaRecord {
  src?: string
  url?: string
  /** "video" or 2 for a video, anything else for a picture. */
  type?: string | number
  /** URL of a video's cover. */
  poster?: string | null
  /** URL of a video's cover, for records without `poster`. */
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
 * Returns the URL of a video, with a start time if needed. Without a cover, an iPhone shows the first frame only if the
 * URL has a start time, so 0.001 s is added. This isn't done with a cover, or else the cover would never be shown.
 */
export function videoUrl(src: string, { start = 0, hasCover = false } = {}) {
  const moment = start || (hasCover ? 0 : 0.001)
  return src && moment ? `${src}#t=${moment}` : src || undefined
}
