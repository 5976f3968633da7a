/** The wheel's next angle: eight whole turns forward, and on until the prize at `place` stands at the top. */
export function turnWheel(degrees: number, place: number, prizeCount: number): number {
  return degrees - (degrees % 360) + 8 * 360 + (360 - (360 / prizeCount) * place)
}
