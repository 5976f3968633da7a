import { shallowReactive } from 'vue'
import { minCache } from '@/utils/min-cache'
import { ratioInUrl } from '@/utils/picture-url'

const savedRatios = shallowReactive(new Map<string, number>(minCache.get('mediaRatios')))

/**
 * Returns the ratio of width to height of a picture or video that hasn't loaded yet. Some urls contain the ratio. For
 * others, it is known only if the file was shown before.
 */
export const mediaRatio = (src: string | null | undefined): number | undefined =>
  savedRatios.get(src ?? '') ?? ratioInUrl(src)

/**
 * Returns the ratio of width to height of a picture or video that has loaded. Returns `undefined` if this ratio differs
 * from `knownRatio` by at most 2 %.
 */
export function ratioIfChanged({ target }: Event, knownRatio = Infinity): number | undefined {
  const { naturalWidth, naturalHeight, videoWidth, videoHeight } = target as HTMLImageElement & HTMLVideoElement
  const ratio = (naturalWidth || videoWidth) / (naturalHeight || videoHeight)
  return Number.isFinite(ratio) && Math.abs(ratio / knownRatio - 1) > 0.02 ? ratio : undefined
}

/**
 * Stores the ratio of width to height of a picture or video for `mediaRatio`. Call it when a picture or the start of a
 * video has loaded.
 */
export function saveMediaRatio(src: string, event: Event): void {
  const ratio = ratioIfChanged(event, mediaRatio(src))
  if (ratio) minCache.set('mediaRatios', [...savedRatios.set(src, ratio)].slice(-200), 0)
}
