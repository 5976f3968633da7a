export const svgContentOf = (icon: string) => icon.slice(icon.indexOf('>') + 1, -'</svg>'.length)

export const toSvg = (shapes: string) => `<svg>${shapes}</svg>`

/** Returns an icon for use inside another icon. */
export const nestIcon = (icon: string, attributes: string) =>
  `<svg viewBox="0 0 24 24" ${attributes}>${svgContentOf(icon)}</svg>`

const small = 'x="5" y="5" width="14" height="14"'

/** Returns a white icon on a disc in the icon's colour. */
export const drawOnDisc = (icon: string) =>
  toSvg(`<circle cx="12" cy="12" r="11" fill="currentColor"/>${nestIcon(icon, `${small} color="#fff"`)}`)

export const drawInRing = (icon: string) =>
  toSvg(
    `<circle cx="12" cy="12" r="10.5" fill="none" stroke="currentColor" stroke-width="1.5"/>${nestIcon(icon, small)}`,
  )
