import { shallowRef, type Component } from 'vue'
import { firstGlyphs } from './first-glyphs'
import { firstLabels } from './first-labels'

/** Where a glyph's name is asked for, a picture's address will do as well. */
export const isPicture = (name: string) => /^(https?:|data:|blob:|\/)/.test(name)

const glyphs = shallowRef(firstGlyphs)
const labels = shallowRef(firstLabels)
let loading: Promise<void> | undefined

/** Asked for by the first icon that needs it; start-up may ask earlier, when the phone is idle. */
export function loadGlyphs(): Promise<void> {
  loading ??= import('./more-glyphs').then(
    ({ moreGlyphs, moreLabels }) => {
      glyphs.value = { ...firstGlyphs, ...moreGlyphs }
      labels.value = { ...firstLabels, ...moreLabels }
    },
    () => void (loading = undefined),
  )
  return loading
}

/** Nothing for an unknown name, and for a moment while the glyphs are on their way. */
export function findGlyph(name: string): Component | undefined {
  const glyph = glyphs.value[name]
  if (!glyph && name) loadGlyphs()
  return glyph
}

export const labelOf = (name: string): string | undefined => labels.value[name]
