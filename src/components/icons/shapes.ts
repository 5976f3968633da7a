import { h, type Component, type VNode } from 'vue'

/** What an icon's component draws within its svg, for whoever has one already. */
export const shapesOf = (icon: Component) =>
  (icon as { render: (context: null, cache: VNode[]) => VNode }).render(null, []).children as VNode[]

/** An icon as a part of another one, without a component of its own. */
export const nested = (icon: Component, attributes: object) =>
  h('svg', { viewBox: '0 0 24 24', ...attributes }, shapesOf(icon))

const small = { x: 5, y: 5, width: 14, height: 14 }

/** A white glyph on a disc of the icon's colour. */
export const onDisc = (icon: Component) => ({
  render: () =>
    h('svg', [h('circle', { cx: 12, cy: 12, r: 11, fill: 'currentColor' }), nested(icon, { ...small, color: '#fff' })]),
})

export const inRing = (icon: Component) => ({
  render: () =>
    h('svg', [
      h('circle', { cx: 12, cy: 12, r: 10.5, fill: 'none', stroke: 'currentColor', 'stroke-width': 1.5 }),
      nested(icon, small),
    ]),
})
