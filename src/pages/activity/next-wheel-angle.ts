/**
 * Returns the wheel's next angle in degrees. The wheel turns forward about eight times and stops with the prize of
 * index `prizeIndex` at the top.
 */
export function nextWheelAngle(degrees: number, prizeIndex: number, prizeCount: number): number {
  return degrees - (degrees % 360) + 8 * 360 + (360 - (360 / prizeCount) * prizeIndex)
}
