export interface ReviewMediaRecord {
  videoUrl?: string | null
  videoCover?: string | null
  /** JSON text: a list of addresses. */
  pic?: string | null
}

function readPictures(text?: string | null): string[] {
  try {
    const pictures = JSON.parse(text || '[]')
    return Array.isArray(pictures) ? pictures : []
  } catch {
    return [] // a broken text is no reason to lose the review
  }
}

/** The video first, then the pictures. */
export function reviewMedia({ videoUrl, videoCover, pic }: ReviewMediaRecord) {
  const pictures = readPictures(pic).map((src) => ({ src }))
  return videoUrl ? [{ src: videoUrl, type: 'video', poster: videoCover ?? '' }, ...pictures] : pictures
}
