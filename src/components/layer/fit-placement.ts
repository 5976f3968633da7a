export type Side = 'top' | 'bottom' | 'left' | 'right'
type Align = 'start' | 'end'
export type Placement = Side | `${Side}-${Align}`

type Box = Pick<DOMRect, Side>

/**
 * Approximate distance in px between a bubble, which is the small box of an `mPopover`, and the element beside which it
 * opens. The styles of `mPopover` set this distance to 24 rpx.
 */
const gap = 12
const opposite = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const

/**
 * Returns the placement at which a bubble of this size fits into the frame. This is the wished placement if there is
 * room for the bubble.
 */
export function fitPlacement(
  wished: Placement,
  reference: Box,
  { width, height }: { width: number; height: number },
  frame: Box,
): Placement {
  const [side, align] = wished.split('-') as [Side, Align?]
  const isUpright = side === 'top' || side === 'bottom'
  const roomAt = (to: Side) => Math.abs(frame[to] - reference[to])
  const size = (isUpright ? height : width) + gap
  const shownSide = roomAt(side) < size && roomAt(opposite[side]) > roomAt(side) ? opposite[side] : side

  const [from, to, length] = isUpright ? (['left', 'right', width] as const) : (['top', 'bottom', height] as const)
  const overhang = align ? length : (length + reference[to] - reference[from]) / 2
  const fitsForward = reference[from] + overhang <= frame[to]
  const fitsBackward = reference[to] - overhang >= frame[from]
  let shownAlign = align
  if (align !== 'end' && !fitsForward && fitsBackward) shownAlign = 'end'
  if (align !== 'start' && !fitsBackward && fitsForward) shownAlign = 'start'
  return shownAlign ? `${shownSide}-${shownAlign}` : shownSide
}
