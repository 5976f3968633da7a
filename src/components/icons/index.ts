import { shallowRef } from 'vue'
import { fetchWithRetry } from '@/kit/network'
import { firstScriptGlyphs } from './first-script-glyphs'
import { firstScriptIconLabels } from './first-script-labels'
import { svgContentOf } from './shapes'

/** Whether `name` is the URL of a picture. `mIcon` accepts such a URL in place of an icon's name. */
export const isPictureUrl = (name: string) => /^(https?:|data:|blob:|\/)/.test(name)

const more = shallowRef<typeof import('./late-glyphs')>()
let loading: Promise<void> | undefined

/**
 * Loads the icons that aren't part of the first script. Called by the first icon that needs them, or earlier at
 * start-up when the phone is idle.
 */
export function fetchGlyphs(): Promise<void> {
  loading ??= fetchWithRetry(() => import('./late-glyphs')).then((file) => void (more.value = file))
  return loading
}

/**
 * Returns the content of an icon's `<svg>` element. Returns `undefined` for an unknown name, and for icons that are
 * still being loaded.
 */
export function findGlyphShapes(name: string): string | undefined {
  const glyph = firstScriptGlyphs[name] ?? more.value?.lateGlyphs[name]
  if (!glyph && name) fetchGlyphs()
  return glyph && svgContentOf(glyph)
}

export const iconLabelOf = (name: string): string | undefined =>
  firstScriptIconLabels[name] ?? more.value?.lateLabels[name]
