import { shallowReactive } from 'vue'
import { minCache } from '@/utils/min-cache'
import { addressRatio } from '@/utils/picture-address'

const kept = new Map<string, number>(minCache.get('mediaRatios'))
const seen = shallowReactive(new Map(kept))

/** Width by height of a picture or video, before it is here: from its address, or from the last time it was shown. */
export const mediaRatio = (src: string | null | undefined): number | undefined =>
  seen.get(src ?? '') ?? addressRatio(src)

/** Call it when a picture or the head of a video has come. For the next start of the app only a few can be kept. */
export function learnRatio(src: string, { target }: Event, isKept = true): void {
  const { naturalWidth, naturalHeight, videoWidth, videoHeight } = target as HTMLImageElement & HTMLVideoElement
  const ratio = (naturalWidth || videoWidth) / (naturalHeight || videoHeight)
  const isNews = Math.abs(ratio / (mediaRatio(src) ?? Infinity) - 1) > 0.02
  if (!isNews || !Number.isFinite(ratio)) return
  seen.set(src, ratio)
  if (isKept) minCache.set('mediaRatios', [...kept.set(src, ratio)].slice(-200), 0)
}
