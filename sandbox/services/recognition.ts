import { pictureRoot } from '../pictures/addresses'
import { pictures } from '../pictures'
import { loadSharp } from '../pictures/paint'
import { testCards } from '../world'

/** Few dots: what a phone changes when it saves a picture is lost in them. */
const glance = async (paint: NonNullable<Awaited<ReturnType<typeof loadSharp>>>, picture: Uint8Array) =>
  paint(Buffer.from(picture)).resize(32, 20, { fit: 'fill' }).ensureAlpha().raw().toBuffer()

function difference(one: Buffer, other: Buffer) {
  const sum = one.reduce((sum, value, place) => sum + Math.abs(value - (other[place] ?? 255)), 0)
  return sum / one.length
}

/** Which of the test cards a picture shows; of anything else nothing can be read. */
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
