import { shallowReactive } from 'vue'
import { minCache } from '@/utils/min-cache'

/** Picture services write the measures into the address: "banner_702x300.jpg". */
const measures = /[_/-](\d{3,4})[x_](\d{3,4})(?!\d)/

const seen = shallowReactive(new Map<string, number>(minCache.get('mediaRatios')))

function ratioInAddress(src: string): number | undefined {
  const [, width, height] = measures.exec(src) ?? []
  return Number(width) / Number(height) || undefined
}

/** Width by height of a picture or video, before it is here: from its address, or from the last time it was shown. */
export const mediaRatio = (src: string | null | undefined): number | undefined =>
  src ? (seen.get(src) ?? ratioInAddress(src)) : undefined

/** Call it when a picture or the head of a video has come. */
export function learnRatio(src: string, { target }: Event): void {
  const { naturalWidth, naturalHeight, videoWidth, videoHeight } = target as HTMLImageElement & HTMLVideoElement
  const ratio = (naturalWidth || videoWidth) / (naturalHeight || videoHeight)
  const isNews = Math.abs(ratio / (mediaRatio(src) ?? Infinity) - 1) > 0.02
  if (!isNews || !Number.isFinite(ratio)) return
  seen.set(src, ratio)
  minCache.set('mediaRatios', [...seen].slice(-200), 0)
}
