import { type JsonText, parseList } from '@/utils/request/json-text'

export interface ReviewMediaRecord {
  videoUrl?: string | null
  videoCover?: string | null
  pic?: JsonText<string[]> | null
}

/** Returns the review's video, if there is one, and then its pictures. */
export function reviewMediaOf({ videoUrl, videoCover, pic }: ReviewMediaRecord) {
  const pictures = parseList(pic).map((src) => ({ src }))
  return videoUrl ? [{ src: videoUrl, type: 'video', poster: videoCover ?? '' }, ...pictures] : pictures
}
