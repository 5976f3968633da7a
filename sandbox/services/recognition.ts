import { pictureRoot } from '../pictures/addresses'
import { pictures } from '../pictures'
import { loadSharp } from '../pictures/paint'
import { testCards } from '../world'

/** Shrinks a picture to 32 × 20 px. This removes the small changes that a phone makes when it saves a picture. */
const glance = async (paint: NonNullable<Awaited<ReturnType<typeof loadSharp>>>, picture: Uint8Array) =>
  paint(Buffer.from(picture)).resize(32, 20, { fit: 'fill' }).ensureAlpha().raw().toBuffer()

function difference(one: Buffer, other: Buffer) {
  const sum = one.reduce((sum, value, index) => sum + Math.abs(value - (other[index] ?? 255)), 0)
  return sum / one.length
}

/**
 * Returns the test card that a picture shows. `undefined` for any other picture, since the sandbox can't read real
 * papers.
 */
export async function cardOn(picture: Uint8Array) {
  const paint = await loadSharp()
  const seen = paint && (await glance(paint, picture).catch(() => undefined))
  if (!seen) return undefined
  for (const card of testCards) {
    const drawn = await pictures.request(card.picture.replace(pictureRoot, '/'))
    const known = await glance(paint, new Uint8Array(await drawn.arrayBuffer()))
    if (difference(seen, known) < 8) return card
  }
  return undefined
}
