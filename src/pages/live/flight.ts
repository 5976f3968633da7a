export interface Point {
  x: number
  y: number
}

const pointCount = 30

/**
 * Returns the curve on which a ball flies from the finger to the cart when goods are added. The curve is highest near
 * its middle.
 */
export function flightPathTo(target: Point, finger: Point): Point[] {
  const top = { x: (finger.x + target.x) / 2, y: Math.min(finger.y, target.y) - 150 }
  const isFromRight = finger.x > target.x
  const [start, end] = isFromRight ? [target, finger] : [finger, target]
  const coordinateAt = (progress: number, side: keyof Point) =>
    (1 - progress) ** 2 * start[side] + 2 * progress * (1 - progress) * top[side] + progress ** 2 * end[side]
  const curve = Array.from({ length: pointCount }, (_, index) => {
    const progress = (index + 1) / pointCount
    return { x: coordinateAt(progress, 'x'), y: coordinateAt(progress, 'y') }
  })
  return [finger, ...(isFromRight ? curve.slice(1).reverse() : curve.slice(1, -1))]
}
