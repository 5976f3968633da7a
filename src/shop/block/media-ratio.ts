import { shallowReactive } from 'vue'
import { minCache } from '@/utils/min-cache'
import { addressRatio } from '@/utils/picture-address'

const seen = shallowReactive(new Map<string, number>(minCache.get('mediaRatios')))

/** Width by height of a picture or video, before it is here: from its address, or from the last time it was shown. */
export const mediaRatio = (src: string | null | undefined): number | undefined =>
  seen.get(src ?? '') ?? addressRatio(src)

/** Call it when a picture or the head of a video has come. */
export function learnRatio(src: string, { target }: Event): void {
  const { naturalWidth, naturalHeight, videoWidth, videoHeight } = target as HTMLImageElement & HTMLVideoElement
  const ratio = (naturalWidth || videoWidth) / (naturalHeight || videoHeight)
  const isNews = Math.abs(ratio / (mediaRatio(src) ?? Infinity) - 1) > 0.02
  if (!isNews || !Number.isFinite(ratio)) return
  seen.set(src, ratio)
  minCache.set('mediaRatios', [...seen].slice(-200), 0)
}
