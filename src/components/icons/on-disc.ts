/*
 * Draws a glyph on a filled disc or inside a ring; each function returns a render function that
 * Vue uses as a component.
 */
import { h, type Component } from 'vue'

/**
 * Centres the glyph: 5 + 14 + 5 fills the 24 units.
 */
const small = { x: 5, y: 5, width: 14, height: 14 }

/** A white glyph on a disc of the icon's colour. */
export const onDisc = (glyph: Component) => () =>
  h('svg', { viewBox: '0 0 24 24', 'aria-hidden': 'true' }, [
    h('circle', { cx: 12, cy: 12, r: 11, fill: 'currentColor' }),
    h(glyph, { ...small, color: '#fff' }),
  ])

export const inRing = (glyph: Component) => () =>
  h('svg', { viewBox: '0 0 24 24', 'aria-hidden': 'true' }, [
    h('circle', { cx: 12, cy: 12, r: 10.5, fill: 'none', stroke: 'currentColor', 'stroke-width': 1.5 }),
    h(glyph, small),
  ])
