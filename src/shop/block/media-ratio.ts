import { shallowReactive } from 'vue'
import { minCache } from '@/utils/min-cache'
import { addressRatio } from '@/utils/picture-address'

const seen = shallowReactive(new Map<string, number>(minCache.get('mediaRatios')))

/** Width by height of a picture or video, before it is here: from its address, or from the last time it was shown. */
export const mediaRatio = (src: string | null | undefined): number | undefined =>
  seen.get(src ?? '') ?? addressRatio(src)

/** Of a picture or the head of a video that has come, unless it is as good as known. */
export function newRatio({ target }: Event, known = Infinity): number | undefined {
  const { naturalWidth, naturalHeight, videoWidth, videoHeight } = target as HTMLImageElement & HTMLVideoElement
  const ratio = (naturalWidth || videoWidth) / (naturalHeight || videoHeight)
  return Number.isFinite(ratio) && Math.abs(ratio / known - 1) > 0.02 ? ratio : undefined
}

/** Call it when a picture or the head of a video has come. For the next start of the app only a few can be kept. */
export function learnRatio(src: string, event: Event): void {
  const ratio = newRatio(event, mediaRatio(src))
  if (ratio) minCache.set('mediaRatios', [...seen.set(src, ratio)].slice(-200), 0)
}
