/** Returns the content of an icon's `<svg>` element. */
export const shapesOf = (icon: string) => icon.slice(icon.indexOf('>') + 1, -'</svg>'.length)

export const iconOf = (shapes: string) => `<svg>${shapes}</svg>`

/** Returns an icon for use inside another icon. */
export const nested = (icon: string, attributes: string) =>
  `<svg viewBox="0 0 24 24" ${attributes}>${shapesOf(icon)}</svg>`

const small = 'x="5" y="5" width="14" height="14"'

/** Returns a white icon on a disc in the icon's colour. */
export const onDisc = (icon: string) =>
  iconOf(`<circle cx="12" cy="12" r="11" fill="currentColor"/>${nested(icon, `${small} color="#fff"`)}`)

export const inRing = (icon: string) =>
  iconOf(
    `<circle cx="12" cy="12" r="10.5" fill="none" stroke="currentColor" stroke-width="1.5"/>${nested(icon, small)}`,
  )
