/** What an icon draws within its svg, for whoever has one already. */
export const shapesOf = (icon: string) => icon.slice(icon.indexOf('>') + 1, -'</svg>'.length)

export const iconOf = (shapes: string) => `<svg>${shapes}</svg>`

/** An icon as a part of another one. */
export const nested = (icon: string, attributes: string) =>
  `<svg viewBox="0 0 24 24" ${attributes}>${shapesOf(icon)}</svg>`

const small = 'x="5" y="5" width="14" height="14"'

/** A white glyph on a disc of the icon's colour. */
export const onDisc = (icon: string) =>
  iconOf(`<circle cx="12" cy="12" r="11" fill="currentColor"/>${nested(icon, `${small} color="#fff"`)}`)

export const inRing = (icon: string) =>
  iconOf(
    `<circle cx="12" cy="12" r="10.5" fill="none" stroke="currentColor" stroke-width="1.5"/>${nested(icon, small)}`,
  )
