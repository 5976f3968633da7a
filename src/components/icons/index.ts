import { shallowRef } from 'vue'
import { fetchPart } from '@/kit/network'
import { firstGlyphs } from './first-glyphs'
import { firstLabels } from './first-labels'
import { shapesOf } from './shapes'

/** Where a glyph's name is asked for, a picture's address will do as well. */
export const isPicture = (name: string) => /^(https?:|data:|blob:|\/)/.test(name)

const more = shallowRef<typeof import('./more-glyphs')>()
let loading: Promise<void> | undefined

/** Asked for by the first icon that needs it; start-up may ask earlier, when the phone is idle. */
export function loadGlyphs(): Promise<void> {
  loading ??= fetchPart(() => import('./more-glyphs')).then((file) => void (more.value = file))
  return loading
}

/** As text within an svg: nothing for an unknown name, and for a moment while the glyphs are on their way. */
export function drawGlyph(name: string): string | undefined {
  const glyph = firstGlyphs[name] ?? more.value?.moreGlyphs[name]
  if (!glyph && name) loadGlyphs()
  return glyph && shapesOf(glyph)
}

export const labelOf = (name: string): string | undefined => firstLabels[name] ?? more.value?.moreLabels[name]
